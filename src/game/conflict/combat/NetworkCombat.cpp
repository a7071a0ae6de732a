/*
 * Joins a player's weapon, balance, skills and roles behind one networked component. The owner's
 * requests pass local checks or a pace, travel as server calls, and end in the `Arsenal` or the
 * citizen simulation. On the server each frame also drives the weapon's state and the simulation.
 * The queries combine optional sibling components, looked up at each call, so each must cope with
 * one that is absent.
 */
#include "game/conflict/combat/NetworkCombat.h"

#include "engine/scene/Objects.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/Arsenal.h"
#include "game/conflict/combat/Footing.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/population/simulation/NpcFrame.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"

namespace Zolvan {
namespace {

constexpr double ProvocationSeconds = 1;

/// Whatever the role, if there is one, has to say; and nothing else takes up the body.
bool FreeToFight(const NetworkCombat& combat)
{
    using enum Engagement;
    const Ref<NetworkCityRole> role = combat.Get<NetworkCityRole>();
    // A missing role forbids nothing. Detention is not in this list: only `HasServerAccess` asks
    // about it here.
    return (!role || role->CanFight()) &&
           !Engaged(combat.Object(), {Unconscious, Swimming, Transport, Training});
}

} // namespace

// Both parts refer back to this object, which owns them, so neither may outlive it.
NetworkCombat::NetworkCombat()
    : arsenal(std::make_unique<Arsenal>(*this)), footing(std::make_unique<Footing>(*this))
{
}

// Defined here because the header only declares `Arsenal` and `Footing`, and `unique_ptr` needs
// their full types to delete them.
NetworkCombat::~NetworkCombat() = default;

void NetworkCombat::OnServerStarted()
{
    RefreshWeaponOnServer();
}

void NetworkCombat::OnClientStarted()
{
    // May find nothing, so `CanActLocally` checks it before use.
    menu = Objects::FindFirst<NetworkConnectionUI>();
}

void NetworkCombat::OnFrame()
{
    if (!IsServer())
        return;
    // Comes first, so that cooling and reloading work on the weapon the player may still hold.
    arsenal->Refresh();
    // Called from every player's component, so the shared simulation gets one call per player in a
    // frame.
    NpcSimulation::Tick(*this);
    arsenal->Cool();
    arsenal->ContinueReload();
}

CombatRules::Prowess NetworkCombat::Prowess() const
{
    const Ref<NetworkProgression> growth = Get<NetworkProgression>();
    // The defaults are multipliers of 1 and boxing level 0, so a player without progression fights
    // at base strength.
    if (!growth)
        return {};
    // The order must match the fields of `Prowess`. The first three are alike in type, so a swap
    // would still compile.
    return {growth->StrengthMultiplier(), growth->BoxingPower(),
            growth->ShootingIntervalMultiplier(), growth->BoxingLevel()};
}

bool NetworkCombat::Knows(CombatAction action) const
{
    return CombatRules::Knows(action, Weapon(), Prowess().boxingLevel);
}

bool NetworkCombat::LimbAllows(CombatAction action) const
{
    const Ref<NetworkHealth> health = Get<NetworkHealth>();
    // Without a health component there are no injuries to hold a limb back.
    return !health || health->Injuries().Allows(action);
}

bool NetworkCombat::InPeaceZone() const
{
    return KremlinPeaceZone::Contains(Position());
}

// A missing `NetworkPlayer` refuses, while a missing menu does not. An open menu panel blocks
// actions.
bool NetworkCombat::CanActLocally() const
{
    const Ref<NetworkPlayer> player = Get<NetworkPlayer>();
    return IsOwner() && player && player->CanUseActions() && !InPeaceZone() && FreeToFight(*this) &&
           !(menu && menu->PanelVisible());
}

uint16_t NetworkCombat::Equipped() const
{
    return arsenal->Equipped();
}

bool NetworkCombat::HasFirearm() const
{
    return arsenal->Armed();
}

float NetworkCombat::Heat() const
{
    return arsenal->Heat();
}

bool NetworkCombat::Overheated() const
{
    return arsenal->Overheated();
}

int NetworkCombat::Ammo() const
{
    return arsenal->Ammo();
}

bool NetworkCombat::Reloading() const
{
    return arsenal->Reloading();
}

float NetworkCombat::ReloadDuration() const
{
    const Ref<NetworkProgression> growth = Get<NetworkProgression>();
    // A multiplier below 1 shortens the reload: 2 s at 0.8 takes 1.6 s.
    return Weapon().Reload * (growth ? growth->ShootingReloadMultiplier() : 1);
}

bool NetworkCombat::OwnsPersonalWeapon() const
{
    const Ref<NetworkInventory> inventory = Get<NetworkInventory>();
    // Looks in the backpack only; an issued pistol does not count here, but does in `OwnsWeapon`.
    return inventory && inventory->Contains(PistolItemId);
}

bool NetworkCombat::HasIssuedWeapon() const
{
    const Ref<NetworkCityRole> role = Get<NetworkCityRole>();
    return role && (role->Role() == CityRole::Police || role->Role() == CityRole::Army);
}

bool NetworkCombat::OwnsWeapon(int id) const
{
    // An id outside the catalogue is owned only if it is bare hands, which lets a player always
    // put the weapon away as far as ownership goes.
    if (!WeaponCatalog::Valid(id))
        return id == WeaponCatalog::BareHands.Id;
    const Ref<NetworkInventory> inventory = Get<NetworkInventory>();
    // Police and army own the personal pistol without having it in the backpack.
    return (inventory && inventory->Contains(id)) || (id == PistolItemId && HasIssuedWeapon());
}

bool NetworkCombat::HasServerAccess() const
{
    // An issued weapon gives access even when it is not in hand; any other must be both equipped
    // and still owned. Detention overrules both.
    return !Engaged(Object(), {Engagement::Detained}) &&
           (HasIssuedWeapon() || (Equipped() != 0 && OwnsWeapon(Equipped())));
}

bool NetworkCombat::EquipmentAllowed() const
{
    return !Stumbling() && FreeToFight(*this);
}

bool NetworkCombat::CanEquip(int id) const
{
    // A reload must finish before the weapon can be changed.
    return EquipmentAllowed() && OwnsWeapon(id) && !Reloading();
}

bool NetworkCombat::CanBuyWeapon(int id) const
{
    // The peace zone forbids buying but not equipping. A weapon already owned is refused, so
    // police and army cannot buy the pistol they are issued.
    return EquipmentAllowed() && !InPeaceZone() && WeaponCatalog::Valid(id) && !OwnsWeapon(id) &&
           NearbyVendor();
}

Ref<WeaponVendor> NetworkCombat::NearbyVendor() const
{
    return WeaponVendor::Near(Position());
}

bool NetworkCombat::Stumbling() const
{
    return footing->Stumbling();
}

float NetworkCombat::FallYaw() const
{
    return footing->Yaw();
}

float NetworkCombat::FallElapsed() const
{
    return footing->Elapsed();
}

float NetworkCombat::FallRecovery() const
{
    return footing->Recovery();
}

float NetworkCombat::FallBlend() const
{
    return footing->Blend();
}

// Checks on the client first, so a full magazine or a running reload costs no call.
void NetworkCombat::RequestReload()
{
    if (CanActLocally() && LimbAllows(CombatAction::Shoot) && HasFirearm() && !Reloading() &&
        Ammo() < MagazineCapacity())
        ReloadServerRpc();
}

void NetworkCombat::RequestEquip(uint16_t id)
{
    // Unlike a reload, only ownership is checked before the request goes to its pace; `CanEquip`
    // is left to the caller.
    if (IsOwner())
        equipRequests.Send(EquipRpc, id);
}

void NetworkCombat::RequestBuyWeapon(uint16_t id)
{
    if (IsOwner())
        buyRequests.Send(BuyWeaponRpc, id);
}

void NetworkCombat::RequestProvoke(int citizenId)
{
    if (CanActLocally())
        ProvokeServerRpc(citizenId);
}

bool NetworkCombat::BeginReloadOnServer()
{
    // Reached both through `ReloadServerRpc` and directly from server code. The result is the
    // `Arsenal`'s.
    return arsenal->BeginReload();
}

bool NetworkCombat::EquipOnServer(uint16_t id)
{
    return arsenal->Equip(id);
}

bool NetworkCombat::BuyWeaponOnServer(uint16_t id)
{
    return arsenal->Buy(id);
}

void NetworkCombat::RefreshWeaponOnServer()
{
    // The weapon changes on the server only, so a call on a client does nothing.
    if (IsServer())
        arsenal->Refresh();
}

bool NetworkCombat::StumbleOnServer(Vec3 impulse)
{
    // Needs no server check here, as `Stumble` makes its own.
    return footing->Stumble(impulse);
}

void NetworkCombat::ResetBalance()
{
    footing->Reset();
}

void NetworkCombat::SendNpcFrames(const ConnectionPtr& owner, const std::vector<NpcFrame>& frames)
{
    // Goes to one connection, whereas `BroadcastNpcImpact` reaches the observers.
    NpcFramesTargetRpc(owner, frames);
}

void NetworkCombat::BroadcastNpcImpact(Vec3 point, Vec3 force, bool car, bool blood)
{
    NpcImpactObserversRpc(point, force, car, blood);
}

void NetworkCombat::HandleProvoke(int citizenId)
{
    // A provocation within a second of the last is dropped, not kept for later. The wait starts
    // before the citizen is looked up, so an id that matches nobody uses it up too.
    if (provocations.TryStart(ProvocationSeconds))
        NpcSimulation::Provoke(*this, citizenId);
}

void NetworkCombat::ReceiveNpcFrames(const std::vector<NpcFrame>& frames)
{
    // The frames arrive through a player's component but feed the simulation that the whole
    // process shares.
    NpcSimulation::Receive(frames);
}

} // namespace Zolvan
