/*
 * Plays three parts chosen by host status and role. The host stands as a target while the buyer
 * goes through the weapon catalogue, buying, equipping and firing each one, and both sides loop
 * over the same list so that they stay in step. The buyer then checks reloading, the menu and the
 * peace zone. After it leaves, the host tries a purchase with a full bag, and a returning client
 * confirms that weapons and balance were kept.
 */
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/combat/WeaponPresentation.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "scenarios/work/WorkScenarios.h"

namespace Zolvan {
namespace {

constexpr Vec3 AwayFromVendor{7, 0.12, -197};
constexpr Vec3 TargetSpot{7, 0.12, -198.8};
// The target stands 1.5 further along z than the buyer, and Try attacks along Vec3::Forward.
// Moving either spot changes whether the attacks can hit.
constexpr Vec3 AtVendor{7, 0.12, -200.3};
constexpr Vec3 InPeaceZone{0, 0.12, -12};

constexpr int64_t BuyerFunds = 10'000'000;
constexpr uint16_t Submachine = 5;
constexpr uint16_t Carbine = 6;
constexpr uint16_t Katana = 7;
constexpr int Medkit = 1;

// Shared by the buyer, who sends the action, and the host, which computes the expected damage from
// it. Both must choose alike for the health check to hold.
CombatAction AttackWith(const WeaponSpec& weapon)
{
    return weapon.Firearm() ? CombatAction::Shoot : CombatAction::Punch;
}

std::string Of(const WeaponSpec& weapon, std::string_view label)
{
    return fmt::format("{}_{}", label, weapon.Id);
}

/// A client buys every weapon and tries each on the host, which judges the damage.
class ArsenalScenario final : public WorkSmokeTest {
    Routine Scenario() override
    {
        combat = player->Get<NetworkCombat>();
        bag = player->Get<NetworkInventory>();
        co_await Travel(AwayFromVendor);
        if (Hosts()) {
            co_await StandAsTarget();
            // Comes after the buyer has disconnected, as the host leaves the target spot here.
            co_await BuyWithFullBag();
            co_await AwaitPlayers(2, "ARSENAL_CLIENT_RECONNECTED", 120);
            co_await AwaitPlayers(1, "ARSENAL_RECONNECT_FINISHED", 60);
        } else if (role == Role::Returning) {
            co_await CheckRestored();
        } else {
            co_await GoToVendor();
            for (const WeaponSpec& weapon : WeaponCatalog::All) {
                co_await Buy(weapon);
                co_await Try(weapon);
            }
            co_await Reload();
            co_await CheckMenu();
            co_await CheckPeace();
        }
        co_await Leave(3);
    }

    // The host

    Routine StandAsTarget()
    {
        // Asked directly on the server while the host owns no Carbine and stands away from the
        // vendor, so each call meets the one condition it tests.
        Check(!combat->EquipOnServer(Carbine), "SERVER_REJECTS_UNOWNED_WEAPON");
        Check(!combat->BuyWeaponOnServer(Carbine), "SERVER_REJECTS_REMOTE_PURCHASE");
        Announce("ARSENAL_HOST_READY");
        co_await AwaitPlayers(2, "ARSENAL_CLIENT_JOINED", 140);
        co_await Travel(TargetSpot);
        // Follows the buyer's loop weapon by weapon. A different order would leave both sides
        // waiting for each other.
        for (const WeaponSpec& weapon : WeaponCatalog::All)
            co_await TakeHit(RemotePlayer()->Get<NetworkCombat>(), weapon);
        co_await AwaitPlayers(1, "ARSENAL_CLIENT_DISCONNECTED", 120);
    }

    Routine TakeHit(Ref<NetworkCombat> attacker, WeaponSpec weapon)
    {
        // Read before waiting for the weapon, since the buyer may attack soon after equipping.
        // Read later, the count could already include the attack.
        const int before = attacker->ReceivedAttacks();
        co_await Until([&] { return attacker->Equipped() == weapon.Id; },
                       Of(weapon, "SERVER_EQUIPPED"), 70);
        co_await Until([&] { return attacker->ReceivedAttacks() > before; },
                       Of(weapon, "SERVER_SAW_ATTACK"), 15);
        co_await Seconds(0.15);

        NetworkHealth& health = *player->health;
        // Holds only when the target starts at 100: a hit worth 30 must leave 70. That is why
        // injuries are treated and health is restored before the next weapon.
        Check(health.CurrentHealth() == 100 - attacker->EffectiveDamage(AttackWith(weapon)),
              Of(weapon, "SERVER_DAMAGE"));
        health.TreatInjuriesOnServer();
        health.HealOnServer(100);
        // Exactly one, so that the model of the previous weapon is not left beside the new one.
        Check(attacker->Object().GetAllInChildren<WeaponPresentation>().size() == 1,
              Of(weapon, "REMOTE_PRESENTATION"));
    }

    Routine BuyWithFullBag()
    {
        co_await Travel(AtVendor);
        Check(bag->TryAddOnServer(Medkit, 60), "FULL_INVENTORY_FIXTURE");
        const int64_t funds = Balance();
        // Rules out the other reasons for a refusal. With a vendor near and enough money, only the
        // lack of room remains to explain it.
        const bool onlyRoomLacks =
            combat->NearbyVendor() && funds >= WeaponCatalog::Get(Carbine).Price;
        Check(onlyRoomLacks && !combat->BuyWeaponOnServer(Carbine) && Balance() == funds &&
                  !bag->Contains(Carbine),
              "FULL_INVENTORY_PURCHASE_REFUNDED");
    }

    // The buyer

    Routine GoToVendor()
    {
        Check(!bag->Contains(Carbine), "CLEAN_CLIENT_INVENTORY");
        // Requests have no result to inspect here, so the test waits and then looks for the
        // absence of any change.
        combat->RequestEquip(Carbine);
        co_await Seconds(0.6);
        Check(combat->Equipped() == WeaponCatalog::BareHands.Id, "RPC_REJECTS_UNOWNED_WEAPON");
        combat->RequestBuyWeapon(Carbine);
        co_await Seconds(0.6);
        // The balance must still be the full starting sum, because the later checks subtract
        // prices from it.
        Check(!bag->Contains(Carbine) && Balance() == BuyerFunds, "RPC_REMOTE_PURCHASE_NO_CHARGE");
        co_await Travel(AtVendor);
        Check(combat->NearbyVendor(), "REACHABLE_VENDOR");
    }

    Routine Buy(WeaponSpec weapon)
    {
        // Carried over from weapon to weapon. With prices of 1,000 and 2,500, the balance must be
        // 9,999,000 after the first purchase and 9,996,500 after the second.
        expected -= weapon.Price;
        combat->RequestBuyWeapon(weapon.Id);
        co_await Until([&] { return bag->Contains(weapon.Id) && Balance() == expected; },
                       Of(weapon, "BOUGHT"));
        co_await Seconds(0.5);
        // Asks again for a weapon already owned. The balance must stay where the first purchase
        // left it.
        combat->RequestBuyWeapon(weapon.Id);
        co_await Seconds(0.2);
        Check(Balance() == expected, Of(weapon, "NO_DUPLICATE_CHARGE"));
    }

    Routine Try(WeaponSpec weapon)
    {
        co_await Equip(weapon.Id, Of(weapon, "CLIENT_EQUIPPED"));
        co_await Seconds(0.6);
        Check(combat->HasFirearm() == weapon.Firearm() &&
                  combat->MagazineCapacity() == weapon.Magazine,
              Of(weapon, "WEAPON_PROPERTIES"));
        // The host travels to its spot on its own time, so an attack made before it stands there
        // could miss and fail the host's damage check.
        co_await Until([this] { return Distance(RemotePlayer()->Position(), TargetSpot) < 0.3f; },
                       Of(weapon, "TARGET_READY"));

        const int before = combat->ReceivedAttacks();
        combat->DevelopmentRequest(AttackWith(weapon), Vec3::Forward);
        co_await Until([&] { return combat->ReceivedAttacks() > before; },
                       Of(weapon, "ACCEPTED_ATTACK"));
        // Each firearm is fired for the first time here, so one round is missing from a full
        // magazine.
        if (weapon.Firearm())
            Check(combat->Ammo() == weapon.Magazine - 1, Of(weapon, "AMMO_SPENT"));

        co_await Seconds(1.2);
        Check(player->Object().Find("Visual") && ShowsWeapon(player->Object()),
              Of(weapon, "MODEL_VISIBLE"));
        if (weapon.Id == Katana) {
            // The guard keeps the camera framed until this block ends, so it must outlive the
            // picture.
            const OnExit framed = Frame(player->Position() + Vec3{2, 1.5, 2.5},
                                        player->Position() + Vec3::Up * 0.95f);
            co_await Picture("arsenal-katana", 0.8, 0.8);
        }
    }

    Routine Reload()
    {
        co_await Equip(Submachine, "SWITCH_BACK_TO_PP");
        // Try fired one round of 24. Finding 23 after using other weapons shows that the count is
        // kept per weapon.
        Check(combat->Ammo() == 23, "SWITCH_DOES_NOT_REFILL_MAGAZINE");
        co_await Seconds(0.5);
        combat->RequestReload();
        co_await Until([this] { return combat->Reloading(); }, "BALLISTIC_RELOAD_STARTED");
        // Sent while the reload is running. The reload has to outlast the 0.4 s pause for the
        // check to mean anything.
        combat->RequestEquip(Katana);
        co_await Seconds(0.4);
        Check(combat->Equipped() == Submachine, "RELOAD_BLOCKS_EQUIP");
        co_await Until([this] { return !combat->Reloading() && combat->Ammo() == 24; },
                       "BALLISTIC_RELOAD_FINISHED");
    }

    Routine CheckMenu()
    {
        hud->OpenArsenal();
        co_await Seconds(0.8);
        CheckCaptionsFit(hud->Object().Find("ArsenalPanel"), "ARSENAL_BUTTON_FITS");
        co_await Picture("arsenal-menu", 0, 0.8);
        Check(hud->ArsenalOpen() && player->ModalOpen(), "ARSENAL_MODAL_BLOCKS_MOVEMENT");
    }

    Routine CheckPeace()
    {
        co_await Travel(InPeaceZone);
        const int shots = combat->ReceivedAttacks();
        // Reload left the Submachine equipped and loaded, so neither a missing firearm nor an
        // empty magazine explains the refusal.
        combat->DevelopmentRequest(CombatAction::Shoot, Vec3::Up);
        co_await Seconds(0.6);
        Check(combat->ReceivedAttacks() == shots, "PEACE_ZONE_STILL_BLOCKS_WEAPONS");
    }

    Routine CheckRestored()
    {
        const auto owned = [this](const WeaponSpec& weapon) { return bag->Contains(weapon.Id); };
        Check(std::ranges::all_of(WeaponCatalog::All, owned),
              "ALL_WEAPONS_PERSIST_AFTER_RECONNECT");
        // This run bought nothing, so its expected sum still starts at BuyerFunds and all prices
        // are taken off once. A purchase charged twice or lost on saving would show as a
        // difference.
        for (const WeaponSpec& weapon : WeaponCatalog::All)
            expected -= weapon.Price;
        Check(Balance() == expected, "PURCHASE_BALANCE_PERSISTED_ONCE");
        co_await Equip(Katana, "RECONNECTED_CAN_EQUIP_KATANA");
    }

    Routine Equip(uint16_t id, std::string label)
    {
        combat->RequestEquip(id);
        co_await Until([&] { return combat->Equipped() == id; }, label);
    }

    Ref<NetworkCombat> combat;
    Ref<NetworkInventory> bag;
    int64_t expected = BuyerFunds; ///< What the buyer's wallet should hold.
};

} // namespace

WorkSmokeTest& WorkScenarios::AddArsenal(SceneObject& object)
{
    return object.Add<ArsenalScenario>();
}

} // namespace Zolvan
