/*
 * Takes one character from unarmed citizen to officer, back to citizen, through paid work and on
 * to a pistol of its own, checking the gun, the fire button and the balance on the way. The steps
 * in Script depend on their order: AskWithoutMoney picks the vendor that later steps visit, the
 * police shot leaves the magazine one short for the purchase to inherit, and EarnThePrice leaves
 * the exact sum that Buy spends. Refusals are proved by sending a request and finding the counters
 * or balance unchanged after a pause.
 */
#include "engine/core/Text.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiText.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "hud/journal/QuestJournal.h"
#include "hud/views/CombatHud.h"
#include "hud/views/InventoryView.h"
#include "scenarios/conflict/ConflictSmokeTest.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {
namespace {

using enum CityRole;

// In kopeks: two fires at 80'000 each make 160'000, which is 1,600 roubles.
constexpr int64_t TwoFires = 160'000;
// What is left of 160'000 once the pistol is paid for, so its price is 150'000.
constexpr int64_t AfterPurchase = 10'000;

// Sorting by name makes front() and at(0) choose the same objects in any run, whatever order the
// search returned. The vector comes by value, so the caller's own list keeps its order.
template <class T>
std::vector<Ref<T>> ByName(std::vector<Ref<T>> items)
{
    std::ranges::sort(items, {}, [](const Ref<T>& item) { return item->Name(); });
    return items;
}

/// Who may hold a gun: not a citizen, an officer while on duty, and whoever has bought one.
class WeaponAccessSmokeTest final : public ConflictSmokeTest {
    Routine Script() override
    {
        soonSeconds = 6;
        travel = {.readyLabel = "GROUND_READY", .seconds = 20};
        shot = {.phoneFile = "weapons-{}.png", .settleSeconds = 0.8};
        if (!PhoneMode())
            Press("ClientButton");
        co_await EnterWorld("WORLD_READY", 50);
        co_await Seconds(0.5);

        co_await BeUnarmed();
        co_await AskWithoutMoney();
        co_await CarryServicePistol();
        co_await ResignWhileReloading();
        co_await EarnThePrice();
        co_await Buy();
        co_await KeepAsCitizen();
        co_await KeepAcrossReconnect();
        co_await Leave(1);
    }

    Routine BeUnarmed()
    {
        const CombatHud& controls = Own<CombatHud>();
        Check(!Combat().HasFirearm() && !FireButtonShown() &&
                  !controls.reload->Object().ActiveSelf() && !controls.ammo->Object().ActiveSelf(),
              "CITIZEN_HAS_NO_GUN_OR_FIRE_BUTTON");
        Check(!Combat().Request(CombatAction::Shoot) && Combat().Ammo() == 0,
              "LOCAL_UNARMED_SHOT_REJECTED");

        // Request has just been refused on this side, so the shot and the reload are now sent by
        // other calls to get the server's own answer. The counter is read first; if it is
        // unchanged after 0.7 s, no attack came through.
        const int attacks = Combat().ReceivedAttacks();
        FireInTheAir();
        TestAccess::ReloadServerRpc(Combat())();
        co_await Seconds(0.7);
        Check(Combat().ReceivedAttacks() == attacks && !Combat().Reloading() &&
                  Combat().Ammo() == 0,
              "SERVER_UNARMED_SHOOT_AND_RELOAD_REJECTED");
        co_await PhoneShot("unarmed");
    }

    Routine AskWithoutMoney()
    {
        // Kept in a field, because the remote refusal, the purchase and the repeated purchase all
        // have to concern this same vendor.
        const auto vendors = ByName(Objects::FindAll<WeaponVendor>());
        Check(vendors.size() == 2, "TWO_NAMED_WEAPON_VENDORS");
        vendor = vendors.front();
        co_await GoToVendor();
        // Asked from right beside the vendor, so distance can't be the reason for the refusal; the
        // balance is zero.
        co_await RefusedRequest(vendor, 0.6);
        Check(!Combat().HasFirearm() && Balance() == 0, "NO_PURCHASE_WITHOUT_MONEY");
    }

    Routine CarryServicePistol()
    {
        Role().RequestRole(Police);
        // The full magazine belongs to the condition because later checks count down from it: one
        // less after the officer's shot, two less after the citizen's.
        co_await Soon([&] { return Is(Police, true) && Combat().Ammo() == FullMagazine; },
                      "POLICE_SERVICE_WEAPON");
        // A service pistol shows the fire button just as a bought one does, but must not count as
        // personal property.
        co_await CheckAfter(
            0.3, [&] { return FireButtonShown() && !Combat().OwnsPersonalWeapon(); },
            "POLICE_FIRE_VISIBLE_SERVICE_NOT_PERSONAL");
        co_await PhoneShot("police");

        FireInTheAir();
        co_await Soon([&] { return Combat().Ammo() == FullMagazine - 1; }, "POLICE_CAN_SHOOT");
        co_await Seconds(3.2);
    }

    Routine ResignWhileReloading()
    {
        // The shot in CarryServicePistol left room in the magazine, so there is something to
        // reload. The officer then resigns with the reload still running.
        Combat().RequestReload();
        co_await Soon([&] { return Combat().Reloading(); }, "SERVICE_RELOAD_STARTED");
        Role().RequestRole(Citizen);
        co_await Soon([&] { return Is(Citizen, false); }, "LEAVING_POLICE_REVOKES_GUN");
        // Gives a reload that had survived the resignation time to fill the magazine again.
        co_await Seconds(2);
        Check(Combat().Ammo() == 0 && !Combat().Reloading() && !FireButtonShown(),
              "REVOKED_RELOAD_CANNOT_RESTORE_GUN");

        // Repeats the server check from BeUnarmed, now for a character that did hold a gun a
        // moment ago.
        const int attacks = Combat().ReceivedAttacks();
        FireInTheAir();
        co_await Seconds(0.5);
        Check(Combat().ReceivedAttacks() == attacks, "REVOKED_GUN_SERVER_SHOT_REJECTED");
        co_await Seconds(1);
    }

    Routine EarnThePrice()
    {
        co_await TakeRole(Firefighter, "WORK_TO_EARN_PURCHASE", 6);
        // Fires that are already taken are left out before sorting. With fewer than two left, at()
        // throws.
        const auto fires =
            ByName(Where(Incidents(IncidentKind::Fire), std::mem_fn(&CityIncident::Available)));
        for (const Ref<CityIncident>& fire : {fires.at(0), fires.at(1)}) {
            co_await Travel(fire->Position() + Vec3::Forward * 3);
            co_await StartAction(fire, "FIRE_JOB_STARTED", 6);
            // Waits for the player to be free as well as for the fire to be out, because the next
            // job can't begin while the role is busy.
            co_await Until([&] { return !fire->Available() && !Role().Busy(); },
                           "FIRE_JOB_REWARDED", 12);
        }
        co_await Soon([&] { return Balance() == TwoFires; }, "EARNED_1600_RUBLES");

        // The 160'000 would now cover the price of 150'000, but the player still stands by the
        // second fire. That leaves distance as the reason for the refusal.
        co_await RefusedRequest(vendor, 0.5);
        Check(!Combat().HasFirearm() && Balance() == TwoFires, "REMOTE_PURCHASE_REJECTED");
    }

    Routine Buy()
    {
        co_await GoToVendor();
        // Held in a named variable so that the framing lasts until the end of the step; an unnamed
        // result would be destroyed, and the view given back, at once.
        const OnExit framed =
            Frame(vendor->Position() + Vec3{1.4, 1.55, 4}, vendor->InteractionPosition());
        const Ref<InteractionView> prompt = player->interactor->View();
        // Both conditions are needed: the prompt must be visible, and it must belong to this
        // vendor before its button is used.
        co_await Soon(
            [&] { return player->interactor->Current() == vendor.Get() && prompt->IsShown(); },
            "VENDOR_PURCHASE_PROMPT");
        co_await PhoneShot("vendor");

        // A phone run logs where the button is, so that the tap can come from outside the program;
        // other runs click it here.
        if (PhoneMode())
            Mark("TAP " + TapPoint(prompt->ActionButton()));
        else
            prompt->ActionButton()->Click();
        co_await Until([&] { return HoldsOwnPistol() && Balance() == AfterPurchase; },
                       "PURCHASE_ITEM_AND_EXACT_PAYMENT", 12);
        // The same model as the service pistol, so it has the magazine that was left in that.
        co_await CheckAfter(
            0.5, [&] { return FireButtonShown() && Combat().Ammo() == FullMagazine - 1; },
            "PURCHASE_ENABLES_FIRE");

        co_await RefusedRequest(vendor, 0.5);
        Check(Balance() == AfterPurchase && PistolsInBag() == 1, "DUPLICATE_PURCHASE_NO_CHARGE");
    }

    Routine KeepAsCitizen()
    {
        // The role has been Firefighter since EarnThePrice. Going back to Citizen took the service
        // pistol away earlier, and must leave the bought one.
        Role().RequestRole(Citizen);
        co_await Soon([&] { return Is(Citizen, true); }, "PERSONAL_GUN_REMAINS_OUTSIDE_SERVICE");
        co_await PhoneShot("owned");
        Own<InventoryView>().Toggle();
        Own<InventoryView>().SelectSlot(0);
        co_await PhoneShot("inventory");
        Own<InventoryView>().Close();

        FireInTheAir();
        // One round went in the police shot and one in this, and nothing has refilled the magazine
        // in between.
        co_await Soon([&] { return Combat().Ammo() == FullMagazine - 2; },
                      "CITIZEN_WITH_PURCHASE_CAN_SHOOT");

        Own<QuestJournal>().Toggle();
        co_await Seconds(0.6);
        const std::string listing = Own<QuestJournal>().Listing();
        Check(Text::Contains(listing, "Voraz") && Text::Contains(listing, "Vazuri"),
              "VENDORS_IN_JOURNAL");
        Own<QuestJournal>().Close();
        co_await Seconds(2);
    }

    Routine KeepAcrossReconnect()
    {
        ui->CancelAccountConnection();
        // Reconnecting starts only after the stream has lost its owner; otherwise the old
        // connection could pass for the new one.
        co_await Soon([] { return !Stream().Owner(); }, "DISCONNECTED");
        co_await Seconds(2);
        Press("ClientButton");
        co_await EnterWorld("RECONNECTED", 30);
        co_await Soon([&] { return HoldsOwnPistol(); }, "PURCHASE_PERSISTS_AFTER_RECONNECT");
        Check(Role().Role() == Citizen && Balance() == AfterPurchase,
              "PERSISTENT_BALANCE_AND_CIVILIAN_WEAPON");
    }

    Routine GoToVendor() { return Travel(vendor->Position() + Vec3::Forward * 1.8f); }

    void FireInTheAir() { Combat().DevelopmentRequest(CombatAction::Shoot, Vec3::Up); }

    bool Is(CityRole role, bool armed) const
    {
        // The armed state must match exactly, so asking for false waits for the gun to be gone and
        // not just for the role to change.
        return Role().Role() == role && Combat().HasFirearm() == armed;
    }
    // A service pistol meets the second condition but not the first.
    bool HoldsOwnPistol() const { return Combat().OwnsPersonalWeapon() && Combat().HasFirearm(); }
    bool FireButtonShown() const { return Own<CombatHud>().shoot->Object().ActiveSelf(); }

    int PistolsInBag() const
    {
        int pistols = 0;
        // Goes through the whole bag, so a second pistol is noticed in whichever slot it lands.
        // The comparison adds 1 for a match and 0 otherwise.
        for (int slot = 0; slot < NetworkInventory::Capacity; ++slot)
            pistols += Own<NetworkInventory>().GetSlot(slot).ItemId == NetworkCombat::PistolItemId;
        return pistols;
    }

    // Empty until AskWithoutMoney has run; GoToVendor and Buy use it without a test.
    Ref<WeaponVendor> vendor;
};

const bool registered = SmokeRegistry::Add<WeaponAccessSmokeTest>({.flag = "-zolvan-weapons-smoke",
                                                                   .objectName = "WeaponsSmoke",
                                                                   .word = "WEAPONS",
                                                                   .deadline = 230});

} // namespace
} // namespace Zolvan
