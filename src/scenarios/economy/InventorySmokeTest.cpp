/*
 * Tests the backpack with a host and a client that run different scripts and meet through the
 * state of the world. The host first checks stacking, the panel, healing and refused uses alone,
 * then follows the client, which joins, takes the right pickup, competes for the left one,
 * reconnects and uses a medkit. Neither side sends the other a message: each waits for pickups,
 * positions, health or the number of players to change. A changed amount of damage or number of
 * medkits on one side therefore breaks the waits on the other.
 */
#include "engine/core/CommandLine.h"
#include "engine/os/Window.h"
#include "engine/render/Camera.h"
#include "engine/ui/Ui.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/session/interaction/NetworkPickup.h"
#include "hud/views/InventoryView.h"
#include "scenarios/economy/BagSmokeTest.h"

namespace Zolvan {
namespace {

constexpr const char* PreviewFlag = "-zolvan-inventory-preview";
// The two spots differ in the sign of x, which is also how PickupOn tells the pickups apart.
constexpr Vec3 LeftSpot{-3, 0.05, -4.6};
constexpr Vec3 RightSpot{3, 0.05, -4.6};
/// A little longer than the bag's own gate.
constexpr double GateSeconds = 0.4;

// Counts items, not used slots. A bag that shows no slots, as another player's does on a client,
// gives 0.
int Total(const NetworkInventory& bag)
{
    int total = 0;
    for (int slot = 0; slot < bag.SlotCount(); ++slot)
        total += bag.GetSlot(slot).Quantity;
    return total;
}

/// The backpack end to end: stacking, pickups, medkits, its panel, and its privacy between players.
class InventorySmokeTest final : public BagSmokeTest {
    // A plain function, not a coroutine: it hands back the routine it picked, and the caller runs
    // that one.
    Routine Script() override
    {
        if (CommandLine::Has(PreviewFlag))
            return Preview();
        return mode == "host" ? Host() : Client();
    }

    Routine Host()
    {
        co_await JoinAndBind(ui->hostButton, 1);
        co_await Until([this] { return Pickups().size() == 2; });
        Check(inventory->SlotCount() == 12 && Held() == 0, "EMPTY_TWELVE_SLOTS");
        co_await CheckStacking();

        // Leaves 30 of 100 health, so that the first medkit in CheckHealing can give its full 40.
        health->ApplyDamageOnServer(70);
        co_await Warp(LeftSpot, 180);
        Check(Caption() == "Подобрать: Аптечка", "PICKUP_HINT");
        interactor->RequestInteraction();
        co_await Until([this] { return Held() == 1 && !Left(); });
        // Taken once the pickup is seen to be gone. WatchClient measures the respawn from here.
        const double collectedAt = Clock::Game();
        Check(Pickups().size() == 1, "HOST_PICKUP_DESPAWN");

        co_await CheckUi();
        co_await CheckHealing();
        co_await CheckRefusedUses();
        // From here on the host holds one medkit, which WatchClient counts on.
        Mark("HOST_READY");
        co_await WatchClient(collectedAt);
        co_await PressDisconnect();
    }

    // Fills the bag of a temporary player, so the host's own bag is still empty for the pickup
    // that follows.
    Routine CheckStacking()
    {
        NetworkPlayer& other = SpawnTemporaryPlayer({30, 0, 30});
        NetworkInventory& bag = other.Require<NetworkInventory>();
        Check(!bag.TryAddOnServer(999, 1) && !bag.TryAddOnServer(Medkit, 0) &&
                  !bag.TryAddOnServer(Medkit, -1),
              "INVALID_ID_AND_QUANTITY");
        Check(bag.TryAddOnServer(Medkit, 3) && bag.GetSlot(0).Quantity == 3, "ADD_ITEM");
        // A stack holds 5: the 3 already there take 2 of the new 4, and the other 2 open the next
        // slot.
        Check(bag.TryAddOnServer(Medkit, 4) && bag.GetSlot(0).Quantity == 5 &&
                  bag.GetSlot(1).Quantity == 2,
              "STACK_AND_OVERFLOW");
        // Twelve slots of 5 make 60, and 7 are taken, so 53 still fit. Asking for 54 must fail as
        // a whole and leave the 7 as they were.
        Check(!bag.TryAddOnServer(Medkit, 54) && Total(bag) == 7,
              "ATOMIC_REJECT_NO_PARTIAL_CHANGE");
        Check(bag.TryAddOnServer(Medkit, 53) && Total(bag) == 60 && !bag.TryAddOnServer(Medkit, 1),
              "FULL_INVENTORY");

        // The full bag is brought right to the pickup, so that distance is not what refuses it.
        other.Object().SetPosition(LeftSpot.Flat());
        Check(!Left()->TryInteractOnServer(*other.interactor) && Left()->Quantity() == 1,
              "FULL_PICKUP_REMAINS_IN_WORLD");
        other.NetObject()->Despawn();
        co_await NextFrame();
    }

    /// Ends with the bag open.
    Routine CheckUi()
    {
        // Movement, looking and interaction must agree, so one control left in the other state
        // fails the check.
        const auto controlsAre = [this](bool on) {
            return player->motor->Enabled() == on && player->lookArea->Enabled() == on &&
                   interactor->Enabled() == on;
        };
        view->Toggle();
        Check(view->IsOpen() && controlsAre(false) &&
                  player->joystick->Value().LengthSquared() < 1e-10f,
              "BAG_BLOCKS_GAMEPLAY_INPUT");
        // Position and heading are noted with the bag already open, so any change comes from the
        // joystick drive below.
        const Vec3 position = player->Position();
        const Quat heading = Camera::Main()->Rotation();
        co_await DriveJoystick({0, 100}, 0.2);
        Check(Distance(position, player->Position()) < 0.01f &&
                  Angle(heading, Camera::Main()->Rotation()) < 0.1f,
              "BAG_PLAYER_AND_CAMERA_STILL");

        // A point three quarters across the window and halfway up. The first hit there must belong
        // to the bag, or a drag would reach what lies behind it.
        const auto hits = Ui::HitsAt(Window::Size() * Vec2{0.75, 0.5});
        Check(!hits.empty() && hits.front()->IsUnder(view->Object()), "BAG_BLOCKS_LOOK_RAYCAST");
        Press("NetworkMenuButton");
        Check(!view->IsOpen() && ui->PanelVisible(), "MENU_CLOSES_BAG");
        view->Toggle();
        Check(view->IsOpen() && !ui->PanelVisible(), "BAG_CLOSES_MENU");
        view->Close();
        Check(controlsAre(true), "CLOSE_RESTORES_INPUT");
        view->Toggle();
    }

    // Starts with the bag open and 30 health. The first medkit brings 70, and the second would
    // bring 110 but stops at 100. Two are added for that second use, so one is left for the
    // refusals.
    Routine CheckHealing()
    {
        view->SelectSlot(0);
        Check(view->UseButton().interactable, "USE_BUTTON_ALLOWED");
        view->UseButton().Click();
        co_await Until([this] { return Health() == 70; });
        Check(Held() == 0 && inventory->GetSlot(0).ItemId == 0, "MEDKIT_HEALS_40_AND_CLEARS_SLOT");
        view->Close();
        inventory->TryAddOnServer(Medkit, 2);
        // The next use must fall outside the bag's gate, or it would be refused and the wait for
        // full health would not end.
        co_await Seconds(GateSeconds);

        inventory->RequestUse(0);
        co_await Until([this] { return Health() == 100; });
        Check(Held() == 1, "HEAL_CLAMP_MAX");
        co_await Seconds(GateSeconds);
    }

    Routine CheckRefusedUses()
    {
        co_await RefusedUse(0, GateSeconds);
        Check(Held() == 1 && inventory->RejectedUses() > 0, "FULL_HEALTH_NO_CONSUME");

        // With health at 80 a medkit would be of use, so the refusals below come from the slot
        // alone. Slots -1 and 12 lie just outside 0 to 11, and slot 4 is valid but empty.
        health->ApplyDamageOnServer(20);
        int rejected = inventory->RejectedUses();
        for (const int slot : {-1, 12, 4})
            co_await RefusedUse(slot, GateSeconds);
        Check(inventory->RejectedUses() == rejected + 3 && Held() == 1,
              "INVALID_INDEX_AND_EMPTY_SLOT");

        view->Toggle();
        // More than the 80 health left, so the player goes down. The bag must close within this
        // same call, as the check follows without a wait.
        health->ApplyDamageOnServer(100);
        Check(!view->IsOpen(), "UNCONSCIOUS_CLOSES_BAG");
        co_await RefusedUse(0, GateSeconds);
        Check(Health() == 0 && Held() == 1, "UNCONSCIOUS_NO_USE");
        // Reviving gives 30 health, which the one accepted use below raises to 70. The added
        // medkit makes two, so one remains.
        health->ReviveOnServer();
        inventory->TryAddOnServer(Medkit, 1);
        co_await Seconds(GateSeconds);

        rejected = inventory->RejectedUses();
        // Ten requests go out without a pause. One may pass the gate, and the other nine must be
        // counted as rejected.
        for (int i = 0; i < 10; ++i)
            RawUse(0);
        co_await AwaitRefusal(0.5, [&] { return inventory->RejectedUses() >= rejected + 9; });
        Check(Health() == 70 && Held() == 1 && inventory->RejectedUses() >= rejected + 9,
              "USE_RATE_LIMIT");
    }

    // The host's half of the meeting with Client(). Each wait here answers a step there, so the
    // two have to be changed together.
    Routine WatchClient(double collectedAt)
    {
        co_await AwaitPlayers(2);
        co_await Until([this] { return !Right(); });
        Check(Total(RemoteBag()) == 1 && Held() == 1, "INDEPENDENT_INVENTORIES");
        co_await Until([this] { return bool(Left()); });
        // A lower bound only, because the pickup may have been back for a while before the client
        // was done with the right one.
        Check(Clock::Game() >= collectedAt + 9.8, "SERVER_RESPAWN_TIMER");

        // Holds once the client has warped to x = -3, z = -4.5. At the right spot, with x = 3, it
        // does not.
        co_await Until([this] {
            const Vec3 position = RemotePlayer()->Position();
            return position.x < -2.8f && position.z < -4.3f;
        });
        // Its memory outlasts its despawn until the frame ends.
        NetworkPickup& contested = *Left();
        // No co_await stands between the two attempts, so both fall in one frame. The host asks
        // first and wins, going from one medkit to two while the client stays at one.
        const bool first = contested.TryInteractOnServer(*interactor);
        const bool second = contested.TryInteractOnServer(*RemotePlayer()->interactor);
        Check(first && !second && Held() == 2 && Total(RemoteBag()) == 1,
              "SAME_FRAME_PICKUP_RACE_SINGLE_WINNER");

        // The client leaves and comes back. Its bag must return with the one medkit it had.
        co_await AwaitPlayers(1);
        co_await AwaitPlayers(2);
        Check(Total(RemoteBag()) == 1, "RECONNECT_PERSISTED_INVENTORY");
        // The client waits for exactly this state, 50 health and two medkits, before it uses one
        // and ends with 90 and one.
        RemotePlayer()->health->ApplyDamageOnServer(50);
        RemoteBag().TryAddOnServer(Medkit, 1);
        co_await Until([this] { return RemoteBag().AcceptedUses() == 1; });
        Check(RemotePlayer()->health->CurrentHealth() == 90 && Total(RemoteBag()) == 1,
              "RECONNECTED_USE_ONCE");

        co_await AwaitPlayers(1);
        co_await Until([this] { return Pickups().size() == 2; });
        Check(Held() == 2, "SPAWNERS_SURVIVE_CLIENT_DISCONNECT");
    }

    Routine Client()
    {
        co_await JoinAndBind(ui->clientButton, 2);
        // The other player's bag shows no slots at all here, which is how the later privacy checks
        // recognise it too.
        Check(inventory->SlotCount() == 12 && Held() == 0 && RemoteBag().SlotCount() == 0,
              "OWNER_ONLY_SYNC_AND_LATE_JOIN");
        Check(!inventory->TryAddOnServer(Medkit, 1) && !RemoteBag().TryAddOnServer(Medkit, 1),
              "CLIENT_CANNOT_ADD");
        // The left pickup may be gone or back by now, so the count can be 1 or 2. A third would be
        // a duplicate.
        Check(Right() && Pickups().size() < 3, "LATE_JOIN_NO_DUPLICATE_PICKUPS");

        co_await Warp(RightSpot, 180);
        interactor->RequestInteraction();
        co_await Until([this] { return Held() == 1 && !Right(); });
        Check(RemoteBag().SlotCount() == 0, "REMOTE_INVENTORY_STAYS_PRIVATE");

        co_await Until([this] { return bool(Left()); });
        // The host stands there too, and a running motor would step clear before the host saw us.
        player->motor->SetEnabled(false);
        co_await Warp({-3, 0.05, -4.5}, 180);
        co_await Until([this] { return !Left(); });
        Check(Held() == 1, "RACE_LOSER_NO_DUPLICATE_AND_DESPAWN");

        co_await PressDisconnect(1.2);
        co_await JoinAndBind(ui->clientButton, 2);
        // Set by the host after the reconnect, in WatchClient.
        co_await Until([this] { return Held() == 2 && Health() == 50; });
        // Lets late updates arrive before the refreshes are counted.
        co_await Seconds(0.3);

        view->Toggle();
        view->SelectSlot(0);
        const int refreshes = view->RefreshCount();
        view->UseButton().Click();
        co_await Until([this] { return Held() == 1 && Health() == 90; });
        co_await Seconds(0.3);
        // One refresh for the health and one for the bag. A handler left over from before the
        // reconnect would add more.
        Check(view->RefreshCount() == refreshes + 2,
              "RECONNECT_SINGLE_HEALTH_AND_INVENTORY_HANDLER");
        Check(RemoteBag().SlotCount() == 0, "RECONNECT_PRIVACY");
        co_await PressDisconnect();
    }

    Routine Preview()
    {
        co_await JoinAndBind(ui->hostButton, 1);
        co_await Until([this] { return bool(Left()); });
        co_await Warp(LeftSpot, 180);
        Mark("PREVIEW_READY");
        StayUp();
    }

    // The view is looked up after every join, since the client joins twice and must not keep the
    // view of its earlier player.
    Routine JoinAndBind(Ref<UiButton> button, size_t players)
    {
        co_await Join<InventoryView>(button, players, "OWNER_ONLY_UI");
        view = Own<InventoryView>();
    }

    // Built anew on each call from the objects this peer knows. A pickup that is not available
    // counts as gone, even if its object still exists.
    std::vector<Ref<NetworkPickup>> Pickups() const
    {
        return Where(network->Client().Objects().With<NetworkPickup>(),
                     std::mem_fn(&NetworkPickup::IsAvailable));
    }

    // The product is positive when x and side have the same sign, so x = -3 matches side -1. Null
    // means that no such pickup is available, and callers test for it or wait before they use the
    // result.
    Ref<NetworkPickup> PickupOn(float side) const
    {
        const auto found = Where(Pickups(), [side](const NetworkPickup& pickup) {
            return pickup.Position().x * side > 0;
        });
        return found.empty() ? nullptr : found.front();
    }

    Ref<NetworkPickup> Left() const { return PickupOn(-1); }
    Ref<NetworkPickup> Right() const { return PickupOn(1); }
    NetworkInventory& RemoteBag() const { return RemotePlayer()->Require<NetworkInventory>(); }
    int Held() const { return Total(*inventory); }
    int Health() const { return health->CurrentHealth(); }

    Ref<InventoryView> view;
};

// The preview flag is listed here too, and Script() then tells the two runs apart.
const bool registered =
    SmokeRegistry::Add<InventorySmokeTest>({.flag = "-zolvan-inventory-smoke",
                                            .otherFlags = {PreviewFlag},
                                            .word = "INVENTORY",
                                            .deadline = 100,
                                            .deadlineFormat = "ZOLVAN_INVENTORY_TIMEOUT",
                                            .failureFormat = "ZOLVAN_INVENTORY_FAILED {}"});

} // namespace
} // namespace Zolvan
