/*
 * Sells implant upgrades, switches implants on and off, and books recovery care, with the server
 * deciding each change. An implant call from a client passes a rate limit, then checks of the
 * player's engagements, position and the build they saw, before it reaches the upgrade or the
 * switch. Both of these edit a copy of the replicated state and publish it only once nothing can
 * refuse it any more.
 */
#include "game/session/progression/ImplantClinic.h"

#include "engine/physics/Physics.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

struct Implant {
    std::string_view name;
    int64_t basePrice; ///< Kopeks; a level costs this times its square.
};

// Indexed by slot, in the order of `CyberwareState::Slot`. An entry left out would be zero-filled,
// with no name and a price of 0.
constexpr std::array<Implant, CyberwareState::SlotCount> Implants{{
    {"Сервопривод ног", 80'000},
    {"Усилитель рук", 120'000},
    {"Подкожный щит", 140'000},
    {"Термоконтур", 100'000},
}};

constexpr double RequestIntervalSeconds = 0.5;
constexpr float TerminalReach = 3.5f;
constexpr float HealingPenalty = 0.5f;
constexpr const char* NoPower = "Не хватает мощности. Отключите другой модуль.";

} // namespace

std::string_view ImplantClinic::ImplantName(int slot)
{
    return CyberwareState::IsSlot(slot) ? Implants[slot].name : "";
}

// `level` is the one already reached: taking the first slot from 1 to 2 costs 80,000 × 2 × 2 =
// 320,000 kopeks.
int64_t ImplantClinic::Price(int slot, int level)
{
    if (!CyberwareState::IsSlot(slot) || level < 0 || level >= CyberwareState::MaximumLevel)
        return 0;
    return Implants[slot].basePrice * (level + 1) * (level + 1);
}

float ImplantClinic::Effect(int slot) const
{
    const auto level = static_cast<float>(State().Active(slot));
    if (level == 0)
        return 0;
    return Require<NetworkHealth>().ImplantWait(slot) > 0 ? level - HealingPenalty : level;
}

bool ImplantClinic::Near() const
{
    return Distance(Position(), NetworkProgression::CyberClinic) < TerminalReach;
}

bool ImplantClinic::CanUse() const
{
    using enum Engagement;
    return Require<NetworkProgression>().CanPractice() &&
           !Engaged(Object(),
                    {Training, Venue, Home, CoffeeBatch, WorkContract, TaxiOrder, CourierOrder});
}

bool ImplantClinic::TryImplant(int slot, bool upgrade, int expectedLevel, int expectedMask)
{
    if (!IsServer() || !CyberwareState::IsSlot(slot))
        return false;
    if (!CanUse())
        return Refuse("Завершите задания и выйдите из боя, транспорта или помещения.");
    if (!AtTerminal())
        return Refuse("Подойдите к терминалу мастерской имплантов.");
    // This matters for a switch as much as for a purchase: a repeated request would otherwise flip
    // the slot straight back.
    if (State().Level(slot) != expectedLevel || State().activeMask != expectedMask)
        return Refuse("Сборка уже изменилась. Повторите выбор.");
    return upgrade ? TryUpgrade(slot) : TrySwitch(slot);
}

bool ImplantClinic::TryCare()
{
    if (!IsServer() || !CanUse() || !AtTerminal())
        return false;
    if (!Require<NetworkHealth>().CareOnServer())
        return Refuse("Реабилитация пока недоступна.");
    notice.Set("Реабилитация пройдена: −6 часов. Следующий визит через 24 часа.");
    return true;
}

void ImplantClinic::OnStateChanged()
{
    Require<NetworkProgression>().Changed.Raise();
}

// The cooldown is shared with `HandleCare`, and a call that comes too soon is dropped without a
// notice. Server code that calls `TryImplant` directly isn't held back by it.
void ImplantClinic::HandleImplant(int slot, bool upgrade, int expectedLevel, int expectedMask)
{
    if (requests.TryStart(RequestIntervalSeconds))
        TryImplant(slot, upgrade, expectedLevel, expectedMask);
}

void ImplantClinic::HandleCare()
{
    if (requests.TryStart(RequestIntervalSeconds))
        TryCare();
}

bool ImplantClinic::AtTerminal() const
{
    constexpr Vec3 Chest{0, 1.2, 0};
    // The line runs at chest height at both ends, so being within reach through a wall doesn't
    // count.
    return Near() && !Physics::Linecast(Position() + Chest, NetworkProgression::CyberClinic + Chest,
                                        Layers::Mask(Layers::Environment));
}

bool ImplantClinic::TryUpgrade(int slot)
{
    NetworkHealth& health = Require<NetworkHealth>();
    const int level = State().Level(slot);
    if (health.ImplantWait(slot) > 0)
        return Refuse("Дождитесь приживления этого модуля перед улучшением.");
    if (level >= CyberwareState::MaximumLevel)
        return Refuse("Максимальный уровень.");

    CyberwareState next = State();
    next.SetLevel(slot, level + 1);
    next.activeMask |= 1 << slot;
    // An upgrade also switches the slot on, so its whole new level must fit: with 5 drawn by the
    // others, a slot going from 1 to 2 would need 7 of 6.
    if (next.Used() > CyberwareState::Capacity)
        return Refuse(NoPower);
    // Payment comes after every other check, since nothing past it can refuse and there is no
    // refund here.
    if (!Require<NetworkWallet>().SpendOnServer(Price(slot, level)))
        return Refuse("Недостаточно игровой валюты.");

    health.StartImplantRecoveryOnServer(slot);
    cyberware.Set(next);
    notice.Set(fmt::format("{}: уровень {}. Приживление — 3 суток.", ImplantName(slot), level + 1));
    return true;
}

bool ImplantClinic::TrySwitch(int slot)
{
    // Level 0 with its bit set is invalid, so without this check the player would be told that
    // power is short.
    if (State().Level(slot) == 0)
        return Refuse("Сначала установите модуль.");

    CyberwareState next = State();
    next.activeMask ^= 1 << slot;
    if (!CyberwareState::Valid(next))
        return Refuse(NoPower);
    cyberware.Set(next);
    notice.Set("Конфигурация сохранена. Переключение бесплатно.");
    return true;
}

bool ImplantClinic::Refuse(const char* reason)
{
    notice.Set(reason);
    return false;
}

} // namespace Zolvan
