/*
 * Holds the server's authoritative health and recovery state and tells listeners on each peer when
 * they change. Damage, healing, revival and care pass their checks first and then write to the
 * replicated values; health goes through `SetOnServer`, which clamps it. `Publish` compares the
 * new snapshot with the last one announced and raises the events. The recovery state is normalized
 * at the start and then about once a second, so that finished timers clear themselves.
 */
#include "game/conflict/health/NetworkHealth.h"

#include "engine/core/Application.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/environment/RealWorldWeather.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float TreatedWalkMultiplier = 0.9f;
constexpr double RecoveryTickSeconds = 1;
constexpr double RecoveryRequestSeconds = 0.5;

} // namespace

bool NetworkHealth::DevelopmentRecoveryAllowed()
{
    return Application::IsDevelopmentBuild();
}

int64_t NetworkHealth::RecoveryNow() const
{
    return IsServer() ? Clock::UnixSeconds() : Math::ToInt64(RealWorldWeather::SharedUtcNow());
}

int64_t NetworkHealth::ImplantWait(int slot) const
{
    return std::max<int64_t>(0, recovery->ImplantUntil(slot) - RecoveryNow());
}

float NetworkHealth::RecoveryWalkMultiplier() const
{
    // An untreated injury gives 1 here; the slower walk applies once the limbs are mended but the
    // timer still runs.
    return RecoveryNow() < recovery->injuryUntil && !Injuries().Any() ? TreatedWalkMultiplier : 1;
}

std::string NetworkHealth::RecoveryCaption() const
{
    const int64_t now = RecoveryNow();
    if (Injuries().Any() || now >= recovery->injuryUntil)
        return Injuries().Caption();
    return "Восстановление: " + RecoveryState::Remaining(recovery->injuryUntil, now) +
           " · ходьба −10%";
}

int NetworkHealth::MitigatedDamage(int amount) const
{
    if (amount <= 0)
        return 0;
    const Ref<NetworkProgression> progression = Get<NetworkProgression>();
    const float multiplier = progression ? progression->DamageTakenMultiplier() : 1;
    // With a multiplier of 0.8, 25 becomes 20; a small hit that rounds to 0 still costs 1.
    return std::max(1, Math::RoundToInt(multiplier * static_cast<float>(amount)));
}

bool NetworkHealth::ApplyDamageOnServer(int amount)
{
    const Ref<NetworkCityRole> role = Get<NetworkCityRole>();
    if (!IsServer() || amount <= 0 || !IsAlive() || (role && role->Detained()))
        return false;
    // True only if the health really changed, which `ApplyImpactOnServer` relies on before it
    // injures a limb.
    return !KremlinPeaceZone::Contains(Position()) &&
           SetOnServer(CurrentHealth() - MitigatedDamage(amount));
}

bool NetworkHealth::ApplyImpactOnServer(int damage, Vec3 point, InjuryCause cause)
{
    if (!ApplyDamageOnServer(damage))
        return false;
    const uint8_t limb = LimbInjury::Locate(Object(), point);
    // The limb is judged by the damage left after protection, not by the raw amount.
    recovery.Set(recovery->Hit(limb, MitigatedDamage(damage), cause, RecoveryNow()));
    // A lost limb takes the rest of the health, whatever the hit itself cost.
    if (recovery->severed != 0)
        SetOnServer(0);
    return true;
}

bool NetworkHealth::SetOnServer(int value)
{
    value = std::clamp(value, 0, MaximumHealth());
    // An unchanged value counts as refused, so healing at full health returns false.
    if (!IsServer() || value == CurrentHealth())
        return false;
    snapshot.Set({value, MaximumHealth()});
    return true;
}

bool NetworkHealth::HealOnServer(int amount)
{
    // Limiting the amount to what is missing keeps the sum from overflowing on a huge `amount`.
    return amount > 0 && IsAlive() &&
           SetOnServer(CurrentHealth() + std::min(MaximumHealth() - CurrentHealth(), amount));
}

bool NetworkHealth::ReviveOnServer()
{
    // At least 1, since a revival to 0 would leave the player unconscious.
    return !IsAlive() && SetOnServer(std::max(1, reviveHealth));
}

bool NetworkHealth::TreatInjuriesOnServer()
{
    if (!IsServer() || !Injuries().Any())
        return false;
    // `injuryUntil` stays, and with it the slower walk of `RecoveryWalkMultiplier`.
    recovery.Edit([](RecoveryState& state) { state.fractured = state.severed = 0; });
    return true;
}

bool NetworkHealth::StartImplantRecoveryOnServer(int slot)
{
    // A slot that is still healing cannot be restarted. The range test comes first, because
    // `ImplantWait` reads an unknown slot as healed.
    if (!IsServer() || slot < 0 || slot >= RecoveryState::ImplantSlots || ImplantWait(slot) > 0)
        return false;
    const int64_t until = RecoveryNow() + RecoveryState::LongestRecovery;
    recovery.Edit([&](RecoveryState& state) { state.SetImplantUntil(slot, until); });
    return true;
}

bool NetworkHealth::CareOnServer()
{
    if (!IsServer() || !IsAlive() || !recovery->CanCare(RecoveryNow()))
        return false;
    recovery.Set(recovery->Care(RecoveryNow()));
    return true;
}

void NetworkHealth::RequestDevelopmentRecovery()
{
    if (IsOwner())
        DevelopmentRecoveryServerRpc();
}

void NetworkHealth::OnServerStarted()
{
    recoveryRequests.Reset();
    // Must precede the snapshot: a limb whose timer ran out while the character was stored no
    // longer counts as severed and does not start the player at 0.
    recovery.Set(initialRecovery.Normalize(RecoveryNow()));
    const int maximum = std::max(1, maximumHealth);
    snapshot.Set({recovery->severed != 0 ? 0 : std::clamp(initialHealth, 1, maximum), maximum});
    Publish();
}

void NetworkHealth::OnNetworkTick()
{
    if (IsServer() && recoveryTicks.TryStart(RecoveryTickSeconds))
        recovery.Set(recovery->Normalize(RecoveryNow()));
}

void NetworkHealth::Publish()
{
    if (published == snapshot.Value())
        return;
    // Nothing published yet counts as a change, which gives listeners their first life state.
    const bool lifeChanged = !published || (published->Current > 0) != IsAlive();
    published = snapshot.Value();
    Changed.Raise();
    if (lifeChanged)
        LifeStateChanged.Raise();
}

void NetworkHealth::HandleDevelopmentRecovery()
{
    // Checked again here, on the receiving side of the call, whatever the owner's build allows.
    if (!DevelopmentRecoveryAllowed() || !recoveryRequests.TryStart(RecoveryRequestSeconds))
        return;
    TreatInjuriesOnServer();
    // Works from 0 as well, so the request also brings an unconscious player round.
    SetOnServer(MaximumHealth());
}

} // namespace Zolvan
