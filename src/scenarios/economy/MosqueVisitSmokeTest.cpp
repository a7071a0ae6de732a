/*
 * Plays one courier delivery with the controls a player has: take the parcel in the square, walk
 * up the stairs into the hall, hand it over and walk out again. Host and client both make the trip
 * and then part: the host waits for the client's reward and checks that its own is unchanged,
 * while the client reconnects and checks that its reward was kept. Facing a point comes before
 * each first tap, because the button acts on whatever the interactor has chosen.
 */
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "engine/net/NetworkTransform.h"
#include "engine/render/Camera.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/player/NetworkWallet.h"
#include "scenarios/economy/CityCourierSmokeTest.h"

namespace Zolvan {
namespace {

// In kopeks, so 500 roubles.
constexpr int64_t Reward = 50'000;
/// Where a courier stands to be served, from the dispatcher or the receiver.
constexpr Vec3 InFront{0, 0, -1.7};

// The way from the square into the hall. The height follows the ground.
constexpr Vec3 Courtyard{0, 0, -20};
constexpr Vec3 FootOfStairs{0, 0, -8};
constexpr Vec3 Hall{0, 0, 26};
constexpr Vec3 InsideDoor{0, 0, 25};

/// The mosque's delivery as a player lives it: one tap, on foot up the stairs, paid once.
class MosqueVisitSmokeTest final : public CityCourierSmokeTest {
    Routine Script() override
    {
        shot = {.path = "{}-game.png",
                .inCaptureFolder = true,
                .settleSeconds = HoldsPictures() ? 3 : 0.2,
                .line = CaptureLine::Before};
        // The offset turns a trip to the terminal into a stop 1.7 in front of it.
        travel = {.requestLabel = "TEST_START_POSITION",
                  .readyLabel = "",
                  .settleSeconds = 0,
                  .offset = InFront};
        walk = {.speed = 4,
                .tolerance = 0.22f,
                .seconds = 35,
                .pullDown = 3,
                .settleSeconds = 0.4,
                .blockedFormat = "Walk blocked at {} goal={}",
                .enabledLabel = "WALKING_ENABLED"};
        PressConnect();
        co_await Connect();
        // Must run before the delivery, as it expects a balance of 0.
        CheckRoute();

        co_await TakeParcel();
        co_await WalkIn();
        co_await HandOver();
        // Brings the player back to the line x = 0 by the door before the stairs are taken.
        co_await WalkTo(InsideDoor);
        co_await WalkTo(FootOfStairs);
        Check(player->Position().y < 0.5f, "EXIT_BY_SAME_DOOR_AND_STAIRS");

        // Only the chosen routine is called and awaited.
        co_await (mode == "host" ? WatchClientEarn() : CheckSavedReward());
        co_await Leave(2);
    }

    // Also used after the reconnect, since the onboarding has to be out of the way before the
    // world can be tapped.
    Routine Connect()
    {
        co_await EnterWorld();
        co_await Seconds(0.5);
        co_await CloseOnboarding();
        Check(!player->ModalOpen() && Interactor().Enabled(),
              "ONBOARDING_CLOSED_FOR_WORLD_INTERACTION");
    }

    void CheckRoute()
    {
        Check(Route().handoverAtTerminal && Route().deliveries.size() == 1, "DIRECT_MOSQUE_ROUTE");
        Check(!Objects::FindByName("JobTerminal") && !Objects::FindByName("ParcelDepot") &&
                  !Objects::FindByName("CafeDelivery"),
              "NO_COURTYARD_SHELTERS");
        Check(Balance() == 0, "FRESH_BALANCE");
    }

    Routine TakeParcel()
    {
        co_await Travel(Route().terminal->Position());
        co_await Face(Route().terminal);
        Tap();
        // Only the server can answer what the bag holds for an order.
        const auto handedOver = [this] {
            const bool inBag = Own<NetworkInventory>().HasQuestOnServer(NetworkCourierJob::ParcelId,
                                                                        Job().OrderId());
            // On the host the bag must hold this very order. On a client the same question must be
            // answered with no, even though the parcel was handed over.
            return Job().State() == CourierState::Delivering && inBag == (mode == "host");
        };
        co_await CheckAfter(0.6, handedOver, "ONE_CLICK_HANDOVER");
        // The player is still in the square, so a delivery to the address must be refused for its
        // distance.
        if (mode == "host")
            Check(!Job().TryDeliverOnServer(*Address()), "REMOTE_DELIVERY_REJECTED");
        co_await Capture("courtyard", {0, 17, 32});
    }

    Routine WalkIn()
    {
        for (const Vec3 point : {Courtyard, FootOfStairs, Hall})
            co_await WalkTo(point);
        // Beyond z = 23 the player is well into the hall, and a height above 1.6 shows that the
        // stairs were climbed and not passed below.
        Check(player->Position().z > 23 && player->Position().y > 1.6f,
              "WALK_STAIRS_THROUGH_ENTRANCE_INTO_HALL");
        co_await Capture("interior", {0, 8.5, 35});
    }

    Routine HandOver()
    {
        co_await WalkTo(Address()->Position() + InFront);
        co_await Face(Address());
        Tap();
        co_await CheckAfter(
            0.8, [this] { return PaidOnce(); }, "INDOOR_DELIVERY_REWARD_500");
        // The second tap comes after the job is done and must pay nothing more.
        Tap();
        co_await Seconds(0.4);
        Check(Balance() == Reward, "NO_REPEAT_REWARD");
    }

    Routine WatchClientEarn()
    {
        const Ref<NetworkPlayer> client = co_await AwaitClient();
        co_await Until([&] { return client->Require<NetworkWallet>().BalanceKopeks() == Reward; });
        // The client's reward must not have been added to the host's wallet as well.
        Check(Balance() == Reward, "INDEPENDENT_REWARDS");
        co_await OutstayClient();
    }

    Routine CheckSavedReward()
    {
        co_await Reconnect(2);
        co_await Connect();
        Check(PaidOnce(), "RECONNECT_REWARD_PERSISTED");
    }

    /// Turns the player and the camera to the point, until the interactor should have chosen it.
    Routine Face(Ref<CourierPoint> point)
    {
        // Flat() keeps the turn level, so the body does not tilt towards a higher or lower point.
        player->Object().SetRotation(
            Quat::LookRotation((point->Position() - player->Position()).Flat()));
        Own<NetworkTransform>().SendNow();
        // Aims again each frame for 0.7 seconds of real time, so the interactor sees a steady view
        // while it chooses. The eye sits 3 back along z, the side on which InFront places the
        // player.
        for (const double end = Clock::Real() + 0.7; Clock::Real() < end;) {
            AimCamera(player->Position() + Vec3{0, 1.3, -3}, point->InteractionPosition());
            co_await NextFrame();
        }

        const bool chosen = Interactor().Current() == point;
        // Logged ahead of the check, so the details stand before the failure they explain.
        if (!chosen)
            LogAim(*point);
        Check(chosen, "UI_TARGET_" + point->Name());
    }

    void LogAim(const CourierPoint& point) const
    {
        // The cast gives null when nothing is chosen or the choice is not a component, and the
        // name is then left empty.
        const auto* actual = dynamic_cast<const Component*>(Interactor().Current().Get());
        Mark(fmt::format("AIM actual={} canAct={} player={} target={}",
                         actual ? actual->Name() : "", Text::Flag(Interactor().CanAct()),
                         player->Position(), point.Position()));
    }

    /// Takes the camera from its follower, which gets it back after the next picture.
    void AimCamera(Vec3 eye, Vec3 target)
    {
        // The follower would otherwise move the camera away from this view again.
        player->cameraController->SetEnabled(false);
        player->localCamera->Object().SetPosition(eye);
        player->localCamera->Object().LookAt(target);
    }

    Routine Capture(std::string name, Vec3 target)
    {
        AimCamera(player->Position() + Vec3{0, 2.7, -3.5}, target);
        co_await Shot(name);
        // Also ends the hold that an earlier Face() put on the camera.
        player->cameraController->SetEnabled(true);
    }

    Routine WalkTo(Vec3 goal)
    {
        co_await Walk(goal);
        // Catches a player who reached the goal but sank through the ground on the way.
        Check(player->Position().y > -0.1f, "WALK_GROUND");
    }

    void Tap() const { Interactor().View()->ActionButton()->Click(); }
    // An exact sum, so a second payment, which would make 100'000, fails as surely as none.
    bool PaidOnce() const { return !Job().Active() && Balance() == Reward; }
};

const bool registered =
    SmokeRegistry::Add<MosqueVisitSmokeTest>({.flag = "-zolvan-mosque-smoke",
                                              .objectName = "MosqueVisitSmoke",
                                              .word = "MOSQUE",
                                              .deadline = 320,
                                              .deadlineFormat = "ZOLVAN_MOSQUE_TIMEOUT",
                                              .failureFormat = "ZOLVAN_MOSQUE_FAIL {}",
                                              .takesPort = true});

} // namespace
} // namespace Zolvan
