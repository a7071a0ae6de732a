/*
 * A purchase is checked on the server, charged to the wallet, put into the backpack and then
 * equipped. `Sell` covers the payment and the delivery for any weapon, while the counter itself
 * offers just the personal pistol. A vendor inside the peace zone is closed, both to `Near` and to
 * a direct interaction.
 */
#include "game/conflict/combat/WeaponVendor.h"

#include "engine/physics/Physics.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Objects.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkWallet.h"
#include "game/shared/Money.h"
#include "game/shared/Reach.h"

namespace Zolvan {
namespace {

constexpr float CounterReach = 2.8f;

} // namespace

Ref<WeaponVendor> WeaponVendor::Near(Vec3 feet)
{
    // Measured from a metre above the feet to the counter point 1.1 m above the vendor. On level
    // ground someone 2.7 m away is 2.702 m off and within reach.
    const Vec3 chest = feet + Vec3::Up;
    return Objects::FindFirst<WeaponVendor>([&](const WeaponVendor& vendor) {
        const Vec3 counter = vendor.InteractionPosition();
        // The cast for a clear line comes last, so it is made just for vendors that are close and
        // open.
        return Distance(chest, counter) < CounterReach && vendor.IsAvailable() &&
               !Physics::Linecast(chest, counter, Reach::WallsAndVehicles);
    });
}

bool WeaponVendor::Sell(const SceneObject& buyer, const WeaponSpec& weapon)
{
    NetworkWallet& wallet = buyer.Require<NetworkWallet>();
    NetworkInventory& inventory = buyer.Require<NetworkInventory>();
    // Payment comes first: if it fails there is nothing to undo, and if the backpack refuses, the
    // same sum is credited back.
    if (!wallet.SpendOnServer(weapon.Price))
        return false;
    if (inventory.TryAddOnServer(weapon.Id, 1))
        return true;
    wallet.CreditOnServer(weapon.Price);
    return false;
}

bool WeaponVendor::IsAvailable() const
{
    return IsSpawned() && !KremlinPeaceZone::Contains(Position());
}

bool WeaponVendor::TryInteractOnServer(PlayerInteractor& player)
{
    if (!IsServer() || !IsAvailable() || !player.CanReachOnServer(*this) ||
        !player.Require<NetworkCityRole>().CanFight())
        return false;
    NetworkCombat& combat = player.Require<NetworkCombat>();
    // Ownership is tested before `Sell`, so an owner is not charged for a second pistol.
    if (combat.OwnsPersonalWeapon() ||
        !Sell(player.Object(), WeaponCatalog::Get(WeaponCatalog::PersonalPistol)))
        return false;
    combat.EquipOnServer(WeaponCatalog::PersonalPistol);
    combat.RefreshWeaponOnServer();
    return true;
}

bool WeaponVendor::IsAvailableFor(const PlayerInteractor& player) const
{
    return IsAvailable() && player.CanAct() && !KremlinPeaceZone::Contains(player.Position());
}

std::string WeaponVendor::ActionText() const
{
    return fmt::format("Купить пистолет • {} ₽", Money::Spelled(Price));
}

std::string WeaponVendor::ActionTextFor(const PlayerInteractor& player) const
{
    // Names the first obstacle in this order: already owned, no free slot, too little money. A
    // balance equal to the price is enough.
    const NetworkInventory& inventory = player.Require<NetworkInventory>();
    if (inventory.Contains(WeaponCatalog::PersonalPistol))
        return "Личный пистолет уже куплен";
    if (!inventory.HasFreeSlot())
        return "Освободите место в рюкзаке";
    if (player.Require<NetworkWallet>().BalanceKopeks() < Price)
        return fmt::format("Пистолет • нужно {} ₽", Money::Spelled(Price));
    return fmt::format("Купить личный пистолет • {} ₽", Money::Spelled(Price));
}

void WeaponVendor::OnLate()
{
    // Repeated each late frame, so the label is hidden again if something else turns it on.
    if (label)
        label->Object().SetActive(false);
}

} // namespace Zolvan
