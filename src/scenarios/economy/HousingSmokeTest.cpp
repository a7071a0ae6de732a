/*
 * Walks one player through buying a studio, entering it and leaving it again, and checks
 * ownership, balance and controls along the way. The mode decides how much of the path is run:
 * "host" credits its own wallet before it buys, "reload" skips the purchase and expects what an
 * earlier run left, and other modes must arrive with the purchase money already in the account.
 * The order of the steps matters, as the refusals need the player first far away, then at the
 * entrance without money, and later already an owner.
 */
#include "engine/physics/Walker.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/session/player/NetworkWallet.h"
#include "game/world/environment/WorldClimate.h"
#include "scenarios/economy/EconomySteps.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

// One purchase takes 500'000 of this and leaves Change, so the account can pay once and not twice.
constexpr int64_t Funds = 510'000;
constexpr int64_t Change = 10'000;
/// A little longer than the server's own gate.
constexpr double GateSeconds = 0.8;
// Upper limit for going in or out. The wait also covers the streaming of the new place.
constexpr double TransferSeconds = 30;

/// A studio is bought at its entrance, lived in, and still there after a restart.
class HousingSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "housing-{}.png",
                .phoneFile = "housing-{}.png",
                .leadSeconds = 0.5,
                .settleSeconds = 0.8};
        travel = {.requestLabel = "APPROACH_HOME",
                  .readyLabel = "ENTRANCE_GROUND_READY",
                  .settleSeconds = 1};
        if (mode != "android")
            Press("HostButton");
        co_await EnterWorld("AUTHENTICATED", 90);
        co_await Seconds(1);
        home = player->Get<NetworkHousing>();
        // Testing the pointer first keeps Interior() from being called when the player has no
        // housing component.
        Check(home && home->Interior(), "INTERIOR_READY");
        Daylight();

        // Has to come before the trip to the entrance, because its refusals are about a player who
        // is still out of reach.
        co_await LookFromAfar();
        co_await Travel(NetworkHousing::Entrance + Vec3::Right * 0.8f);
        Check(home->AtEntrance(), "ENTRANCE_REACHABLE");
        co_await Shot("entrance");
        if (mode == "host")
            co_await Fund();
        if (mode != "reload")
            co_await Buy();
        co_await Enter();
        co_await Exit();
        co_await Seconds(3);
        Check(home->OwnedHome() == 1, "OWNERSHIP_RETAINED");
    }

    Routine LookFromAfar()
    {
        // Read before any request, since a run may begin with an empty or a funded account and a
        // refusal must leave either one unchanged.
        const int64_t initial = Balance();
        hud->OpenHousing();
        Check(hud->HousingOpen() && player->ModalOpen() && !hud->HousingBuyButton()->interactable,
              "MENU_REMOTE_PURCHASE_DISABLED");
        co_await Shot("housing");
        hud->Close();
        if (mode == "reload") {
            Check(home->OwnedHome() == 1 && initial == Change, "OWNERSHIP_AND_BALANCE_RELOADED");
            co_return;
        }

        Check(home->OwnedHome() == 0, "NEW_ACCOUNT_NO_HOME");
        co_await Attempt(&NetworkHousing::RequestPurchase);
        Check(home->OwnedHome() == 0 && Balance() == initial, "REMOTE_PURCHASE_REJECTED");
        co_await Attempt(&NetworkHousing::RequestEnter);
        Check(!home->Inside(), "NONOWNER_ENTRY_REJECTED");
    }

    // Runs at the entrance with an empty wallet, which rules out distance and leaves the missing
    // money as the ground for the refusal. The credit therefore has to follow that attempt.
    Routine Fund()
    {
        co_await Attempt(&NetworkHousing::RequestPurchase);
        Check(home->OwnedHome() == 0 && Balance() == 0, "INSUFFICIENT_FUNDS_REJECTED");
        Check(Own<NetworkWallet>().CreditOnServer(Funds), "FRESH_TEST_ACCOUNT_FUNDED");
        co_await Seconds(GateSeconds);
    }

    Routine Buy()
    {
        Check(Balance() == Funds, "TEST_BALANCE");
        hud->OpenHousing();
        Check(hud->HousingBuyButton()->interactable, "PURCHASE_AVAILABLE_AT_ENTRANCE");
        hud->HousingBuyButton()->Click();
        // Gives a debit that came with the first click time to show. The same button buys only on
        // its second click.
        co_await Seconds(0.2);
        Check(home->OwnedHome() == 0 && Balance() == Funds, "CONFIRMATION_BEFORE_DEBIT");
        co_await Shot("confirm");

        hud->HousingBuyButton()->Click();
        co_await Until([this] { return home->OwnedHome() == 1; }, "APARTMENT_PURCHASED", 10);
        Check(Balance() == Change, "EXACT_PURCHASE_DEBIT");
        hud->Close();
        // Without this pause the repeat could be turned down just for coming too soon.
        co_await Seconds(GateSeconds);
        co_await Attempt(&NetworkHousing::RequestPurchase);
        Check(Balance() == Change, "REPEATED_PURCHASE_NO_DEBIT");
    }

    Routine Enter()
    {
        hud->OpenHousing();
        Check(hud->HousingEnterButton()->interactable, "OWNER_MENU");
        hud->HousingEnterButton()->Click();
        // The flag alone is not enough: the place must be streamed in, and a height below -100
        // shows that the body was really moved down to the room.
        co_await Until(
            [this] { return home->Inside() && Stream().Ready() && player->Position().y < -100; },
            "ENTERED_PRIVATE_INTERIOR", TransferSeconds);
        co_await Seconds(1);

        Check(!hud->HousingOpen() && player->CanUseActions(), "INDOOR_CONTROLS_RESTORED");
        Check(player->characterController->Grounded(), "INTERIOR_FLOOR_COLLISION");
        Check(WorldClimate::Active()->Sheltered(), "INTERIOR_WEATHER_SHELTER");
        co_await FramedShot("interior", home->RoomOrigin() + Vec3{0, 2.8, -3.85},
                            home->RoomOrigin() + Vec3{0, 1.3, 2});
    }

    Routine Exit()
    {
        hud->OpenHousing();
        Check(hud->HousingExitButton()->interactable, "EXIT_AVAILABLE");
        hud->HousingExitButton()->Click();
        co_await Until([this] { return Outside() && Stream().Ready(); }, "RETURNED_TO_ENTRANCE",
                       TransferSeconds);
        Check(player->CanUseActions() && Balance() == Change,
              "EXIT_PRESERVES_BALANCE_AND_CONTROLS");

        // Past the gate, a second exit from outside must change nothing, so the player still has
        // to be at the entrance afterwards.
        co_await Seconds(GateSeconds);
        home->RequestExit();
        co_await Seconds(GateSeconds);
        Check(Outside(), "REPEATED_EXIT_SAFE");
    }

    /// Sends a request that the server should refuse, and waits until it has.
    Routine Attempt(void (NetworkHousing::*request)())
    {
        std::invoke(request, *home);
        // Any notice that differs from the one held at this moment counts as the server's answer.
        co_await AwaitRefusal(GateSeconds, NewNotice(home));
    }

    bool Outside() const { return !home->Inside() && home->AtEntrance(); }

    Ref<NetworkHousing> home;
};

const bool registered = SmokeRegistry::Add<HousingSmokeTest>({.flag = "-zolvan-housing-smoke",
                                                              .objectName = "HousingSmoke",
                                                              .word = "HOUSING",
                                                              .deadline = 180});

} // namespace
} // namespace Zolvan
