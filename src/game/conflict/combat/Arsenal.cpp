/*
 * Keeps a fighter's equipped weapon, its ammunition, heat and reloading. `Change` is the single
 * way to switch weapons, used by a player's request and by `Refresh`, which draws the personal
 * pistol or takes a weapon away. Attacks and reloads share one timer, `nextAttack`, so neither can
 * begin during the other. `SpendAttack` books an attack, and `Cool` and `ContinueReload` carry
 * heat and reloading on from there.
 */
#include "game/conflict/combat/Arsenal.h"

#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/session/player/Engagements.h"
#include "game/session/progression/NetworkProgression.h"

namespace Zolvan {
namespace {

constexpr float LongestServerFrame = 1.0f / 30;
// Without cooling, four shots from cold reach 0.96 and the fifth overheats.
constexpr float HeatPerShot = 0.24f;
constexpr float OverheatAt = 0.99f;
constexpr float CoolAgainAt = 0.3f;
constexpr double CoolingDelaySeconds = 0.45;
constexpr float CoolingPerSecond = 0.24f;

} // namespace

Arsenal::Arsenal(NetworkCombat& combat)
    : combat(combat), equipped(combat), armed(combat), heat(combat, {.interval = 0.1f}),
      overheated(combat), ammo(combat), reloading(combat)
{
}

bool Arsenal::Equip(uint16_t id)
{
    // The request allowance is tried last, so a request refused for another reason does not use it
    // up.
    if (!combat.IsServer() || !combat.CanEquip(id) || !Rested() || !combat.equipRequests.TryTake())
        return false;
    Change(id);
    equipmentChosen = true;
    return true;
}

bool Arsenal::Buy(uint16_t id)
{
    if (!combat.IsServer() || !combat.CanBuyWeapon(id) || !combat.buyRequests.TryTake())
        return false;
    return WeaponVendor::Sell(combat.Object(), WeaponCatalog::Get(id));
}

void Arsenal::Change(uint16_t id)
{
    // Put away before the lookup, so switching to and fro, or to the same weapon, does not refill
    // a magazine.
    if (Equipped() != 0)
        magazines[Equipped()] = Ammo();
    const WeaponSpec& weapon = WeaponCatalog::Get(id);
    const auto stored = magazines.find(id);
    equipped.Set(id);
    armed.Set(weapon.Firearm() && combat.HasServerAccess());
    ammo.Set(stored == magazines.end() ? weapon.Magazine : stored->second);
    // Switching abandons a reload, and the stored count stays unfilled.
    reloading.Set(false);
}

void Arsenal::Refresh()
{
    const bool detained = Engaged(combat.Object(), {Engagement::Detained});
    if (!equipmentChosen && !detained && combat.OwnsWeapon(WeaponCatalog::PersonalPistol)) {
        Change(WeaponCatalog::PersonalPistol);
        equipmentChosen = true;
    }
    if (Equipped() != 0 && (detained || !combat.OwnsWeapon(Equipped()))) {
        Change(0);
        // Lets the personal pistol be drawn again once the detention is over.
        equipmentChosen = false;
    }
    armed.Set(combat.Weapon().Firearm() && combat.HasServerAccess());
}

bool Arsenal::ShotDue() const
{
    const float frame = std::min(Clock::UnscaledDelta(), LongestServerFrame);
    // After a shot the next may come up to one server frame early, or fire would be slowed to
    // whole frames. The frame is capped at 1/30 s, so a stall does not widen this. Other waits
    // must run out in full.
    return nextAttack.SecondsLeft() <= (restsFromShot ? frame : 0);
}

void Arsenal::SpendAttack(float interval, bool shot)
{
    // From when this one was due, so that being early gains nothing.
    nextAttack.Start(nextAttack.SecondsLeft() + interval);
    restsFromShot = shot;
    if (!shot)
        return;
    ammo.Set(Ammo() - 1);
    if (!combat.UsesHeat())
        return;
    heat.Set(std::min(1.0f, Heat() + HeatPerShot));
    coolAfter = Clock::Unscaled() + CoolingDelaySeconds;
    if (Heat() >= OverheatAt)
        overheated.Set(true);
}

void Arsenal::Cool()
{
    if (Heat() <= 0 || Clock::Unscaled() <= coolAfter)
        return;
    const Ref<NetworkProgression> progression = combat.Get<NetworkProgression>();
    const float rate = CoolingPerSecond * (progression ? progression->CoolingMultiplier() : 1);
    heat.Set(std::max(0.0f, Heat() - rate * Clock::Delta()));
    // Far below the point of overheating, so the weapon does not flicker between the two states.
    // From full heat at the plain rate this takes 0.7 / 0.24, about 2.9 s, after the delay.
    if (Heat() <= CoolAgainAt)
        overheated.Set(false);
}

bool Arsenal::CanHandleFirearm() const
{
    using enum Engagement;
    return combat.LimbAllows(CombatAction::Shoot) && !combat.InPeaceZone() &&
           combat.HasServerAccess() &&
           !Engaged(combat.Object(), {Unconscious, Swimming, Transport});
}

bool Arsenal::BeginReload()
{
    if (!combat.IsServer() || !combat.EquipmentAllowed() || !CanHandleFirearm())
        return false;
    if (!Armed() || Reloading() || Ammo() >= combat.MagazineCapacity() || !Rested())
        return false;
    reloading.Set(true);
    nextAttack.Start(combat.ReloadDuration());
    // Denies the early frame, which is meant for shots only.
    restsFromShot = false;
    return true;
}

void Arsenal::ContinueReload()
{
    if (!Reloading())
        return;
    // Losing the ability to handle the weapon ends the reload without filling the magazine.
    // Otherwise it is filled only once the timer has run out.
    if (CanHandleFirearm()) {
        if (!Rested())
            return;
        ammo.Set(combat.MagazineCapacity());
    }
    reloading.Set(false);
}

} // namespace Zolvan
