#pragma once

#include "engine/core/Clock.h"
#include "engine/net/Replicated.h"
#include "game/conflict/combat/WeaponCatalog.h"
#include "game/shared/Cooldown.h"

#include <map>

namespace Zolvan {

class NetworkCombat;

/// The weapon in a player's hand, with its magazine, reload and heat, and the wait between attacks.
/// It changes on the server only, and starts afresh with every session.
class Arsenal {
public:
    explicit Arsenal(NetworkCombat& combat);

    uint16_t Equipped() const { return equipped.Value(); }
    bool Armed() const { return armed.Value(); }
    float Heat() const { return heat.Value(); }
    bool Overheated() const { return overheated.Value(); }
    int Ammo() const { return ammo.Value(); }
    bool Reloading() const { return reloading.Value(); }
    /// The last attack's interval, or the reload, is over.
    bool Rested() const { return nextAttack.Ready(); }
    /// Like `Rested`, but a shot after a shot may be one server frame early: requests that were
    /// sent evenly are read only once a frame.
    bool ShotDue() const;

    bool Equip(uint16_t id);
    bool Buy(uint16_t id);
    bool BeginReload();
    void Refresh();
    void SpendAttack(float interval, bool shot);
    /// Each frame.
    void Cool();
    void ContinueReload();

private:
    void Change(uint16_t id);
    bool CanHandleFirearm() const;

    NetworkCombat& combat;
    Replicated<uint16_t> equipped;
    Replicated<bool> armed;
    Replicated<float> heat;
    Replicated<bool> overheated;
    Replicated<int> ammo;
    Replicated<bool> reloading;

    /// Cartridges left in the firearms that were put away.
    std::map<uint16_t, int> magazines;
    /// Until the player has chosen, the personal pistol comes to hand by itself.
    bool equipmentChosen = false;
    Cooldown nextAttack;
    bool restsFromShot = false;
    double coolAfter = 0; ///< Unscaled time.
};

} // namespace Zolvan
