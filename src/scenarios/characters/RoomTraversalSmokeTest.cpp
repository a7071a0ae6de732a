/*
 * Sends the player through a room with an on-screen stick and judges each obstacle by where he
 * ends up. Script hosts a game and waits for the player, which everything after it needs. Drive is
 * the shared step: it puts the player at a start point, holds the stick for a set time and logs
 * the final position, and the caller then compares that position with bounds. The camera check
 * comes last and compares two distances between the player and the camera.
 */
#include "engine/physics/Physics.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiButton.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include "scenarios/harness/SmokeRegistry.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

namespace {

constexpr Vec2 Still{0, 0};
constexpr Vec2 Forward{0, 1};
/// In the stick's units: past its travel.
constexpr float FullDeflection = 200;
constexpr int Finger = 17;

/// Walks the starter room's walls, door, stairs and ramp by the stick, and watches the camera.
class RoomTraversalSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        ui->hostButton->Click();
        co_await AwaitPlayers(1);
        co_await CheckObstacles();
        co_await CheckClimbs();
        co_await CheckCamera();
        co_await PressDisconnect();
        co_await NextFrame();
    }

    // Most bounds have two sides. From x = 9 the wall must stop the player between 9.2 and 9.85:
    // less would mean he never walked, more that he went into the wall. The yaw sets the
    // direction, 0 for +z, 90 for +x and 180 for -z.
    Routine CheckObstacles()
    {
        co_await Drive({0, 0.05, -4}, 0, Still, 0.6);
        Check(AtHeight(0, 0.12f) && player->characterController->Grounded(),
              "FLOOR: Персонаж стоит на полу");

        co_await Drive({9, 0.05, -4}, 90, Forward, 0.8);
        Check(At().x > 9.2f && At().x < 9.85f, "WALL: Стена останавливает движение");

        co_await Drive({-7, 0.05, 0}, 0, Forward, 1);
        Check(At().z > 0.7f && At().z < 1.3f, "CRATE: Ящик останавливает движение");

        // The first Drive only places and turns the player so that the door can be used. After 0.7
        // s for it to open, the second one starts again from the same spot.
        co_await Drive({0, 0.05, -6.5}, 180, Still, 0.3);
        player->interactor->RequestInteraction();
        co_await Seconds(0.7);
        co_await Drive({0, 0.05, -6.5}, 180, Forward, 0.9);
        Check(At().z < -9 && AtHeight(0, 0.12f),
              "DOOR: Персонаж прошёл дверной проём и остался на полу");

        co_await Drive({-3.75, 0.05, 0}, 0, Forward, 1.35);
        Check(At().z > 4.5f && std::abs(At().x + 3.75f) < 0.2f,
              "PASSAGE: Персонаж прошёл узкий проход");
    }

    // Both routes start near height 0 and must end near 1. The height check tells climbing from
    // merely getting past z = 4.7.
    Routine CheckClimbs()
    {
        co_await Drive({5, 0.05, 0.5}, 0, Forward, 1.4);
        Check(At().z > 4.7f && AtHeight(1, 0.15f), "STAIRS: Персонаж поднялся по ступеням 0.20 м");

        co_await Drive({8.5, 0.05, -1.7}, 0, Forward, 1.85);
        Check(At().z > 4.7f && AtHeight(1, 0.15f),
              "RAMP: Персонаж поднялся по пандусу на платформу");
    }

    Routine CheckCamera()
    {
        constexpr LayerMask Walls = Layers::Mask(Layers::Environment);
        co_await Drive({0, 0.05, 4}, 0, Still, 0.3);
        // Kept as the baseline for the second half: if it is 0.8, the camera must later be more
        // than 2.2 away.
        const float close = Distance(Pivot(), Eye());
        Check(close > 0.3f && close < 1.1f && !Physics::AnyInSphere(Eye(), 0.2f, Walls) &&
                  !Physics::Linecast(Pivot(), Eye(), Walls),
              "CAMERA_WALL: Камера приблизилась и не пересекает стену");

        // Calls DriveJoystick directly, because Drive would first move the player back to a start
        // point. Here he has to walk on from where the camera was cramped.
        co_await DriveJoystick(Forward * FullDeflection, 0.6, Finger);
        co_await Seconds(0.4);
        Check(Distance(Pivot(), Eye()) > close + 1.4f,
              "CAMERA_RETURN: Камера отдалилась при освобождении пространства");
    }

    // Clears the stick before the move, so nothing from the previous drive carries over. The
    // position is logged before the caller checks it, so a failure can be read from the log.
    Routine Drive(Vec3 start, float yaw, Vec2 input, double seconds)
    {
        player->joystick->ResetInput();
        co_await Warp(start, yaw, 0.15);
        co_await DriveJoystick(input * FullDeflection, seconds, Finger);
        co_await Seconds(0.15);
        Mark(fmt::format("POSITION ({:.3f}, {:.3f}, {:.3f})", At().x, At().y, At().z));
    }

    Vec3 At() const { return player->Position(); }
    bool AtHeight(float height, float tolerance) const
    {
        return std::abs(At().y - height) < tolerance;
    }
    Vec3 Pivot() const { return At() + Vec3::Up * 1.5f; }
    static Vec3 Eye() { return Camera::Main()->Position(); }
};

const bool registered = SmokeRegistry::Add<RoomTraversalSmokeTest>({
    .flag = "-zolvan-room-smoke",
    .modeWord = ModeWord::None,
    .word = "ROOM",
    .deadline = 60,
    .deadlineFormat = "ZOLVAN_ROOM_TIMEOUT",
    .failureFormat = "ZOLVAN_ROOM_FAILED {}",
});

} // namespace

} // namespace Zolvan
