/*
 * Reviews the third-person camera and the flight of a citizen who is hit by a car. Review leads
 * from walking to a calculated throw without any citizen, then to a real car and back on foot, and
 * each part relies on the state that the one before has left. The throw runs in a single call on
 * solids far from the city, while the impact is watched frame by frame. Test solids and pins are
 * released when their scope ends.
 */
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/characters/cameras/ComicOutlineEffect.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/cameras/VehicleCameraController.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/population/simulation/VehicleImpactMotion.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/graphics/CityGraphics.h"
#include "hud/CompactCityHud.h"
#include "scenarios/world/npc/NpcLifeSmokeTest.h"
#include "scenarios/world/npc/PinnedCitizen.h"

namespace Zolvan {
namespace {

// Ten kilometres out on both axes, so that nothing in the city touches the throw. The wall stands
// 3 m further along z.
constexpr Vec3 TestFloor{10'000, 0, 10'000};
constexpr float WallZ = 10'003;

OnExit AddSolid(Vec3 center, Vec3 size)
{
    SceneObject& solid = SceneObject::Create("ThrowTestSolid");
    solid.SetLayer(Layers::Environment);
    solid.SetPosition(center);
    solid.Add<BoxCollider>().SetSize(size);
    // The solid lives as long as the returned guard. A caller who drops the result loses the solid
    // at once.
    return OnExit([object = Ref(solid)] { object->Destroy(); });
}

Vec3 GroundForward(const Camera& camera)
{
    // Levelled first and then normalised, so that a dot product with another level unit vector is
    // the cosine of the angle between them.
    return camera.Object().Forward().Flat().Normalized();
}

} // namespace

Routine NpcLifeSmokeTest::Review()
{
    shot.path = "thirdperson-{}.png";
    shot.settleSeconds = 0.5;
    co_await CloseOnboarding();
    Daylight();
    co_await Travel({4, 0.1, -122});
    co_await ReviewWalkingCamera();
    ReviewThrow();

    const Ref<NpcActor> protectedCitizen =
        FirstCitizen([](const NpcActor& actor) { return !actor.Active() && actor.Scheduled(); });
    // Only the player travels. The citizen stays where it was found, so distance to it plays no
    // part in how the hit is set up.
    co_await Travel(Kremlin);
    Check(!HitAsVehicle(*protectedCitizen, 50, 20), "PEACE_ZONE_NO_THROW");

    co_await Travel({-35, 0.1, -200});
    // Service vehicles are sorted out before the nearest is chosen, so one standing closer cannot
    // win.
    const Ref<NetworkVehicle> car = Nearest(
        Where(FreeCars(), [](const NetworkVehicle& each) { return !each.Get<ServiceVehicle>(); }),
        player->Position());
    co_await EnterCar(car);
    co_await Seconds(0.6);
    const Ref<Camera> camera = player->localCamera;
    const Ref<ThirdPersonCamera> follow = camera->Get<ThirdPersonCamera>();
    const Ref<VehicleCameraController> chase = camera->Get<VehicleCameraController>();
    Check(!follow->Enabled() && chase->Enabled(), "SINGLE_CHASE_CAMERA");
    // The camera looks where the car points, within about 11 degrees, which places it behind the
    // car.
    Check(Dot(GroundForward(*camera), car->Object().Forward()) > 0.98f, "CHASE_STARTS_BEHIND_CAR");
    co_await Shot("driving");

    co_await ReviewImpact(car);
    ExitCar(*car);
    co_await CheckAfter(
        0.7, [&] { return follow->Enabled() && !chase->Enabled(); }, "WALK_CAMERA_RESTORED");
    // Comes last, since the pictures above rely on the daylight, and the walking part has left the
    // graphics on Performance.
    WorldClimate::Active()->ClearPreview();
    CityGraphics::Reload();
}

Routine NpcLifeSmokeTest::ReviewWalkingCamera()
{
    const Ref<Camera> camera = player->localCamera;
    Check(!player->TopDownEnabled() && camera->Require<ThirdPersonCamera>().Enabled() &&
              camera->fieldOfView == 58,
          "THIRD_PERSON_ACTIVE");
    Check(camera->occlusionCulling && camera->farClip <= 260, "OCCLUSION_AND_DRAW_BUDGET");
    const float height = camera->Position().y - player->Position().y;
    co_await Shot("initial");
    const float distance = Distance(camera->Position(), player->Position());
    Check(height > 1.4f && height < 3.5f && distance < 6,
          fmt::format("CLOSE_THIRD_PERSON_FRAMING height={} distance={}", height, distance));

    CityGraphics::Select(CityGraphicsMode::Beautiful, false);
    // The selection is given a frame to reach the camera before the effect is read.
    co_await NextFrame();
    Check(camera->Require<ComicOutlineEffect>().Enabled(), "COMIC_OUTLINE_PRESERVED");
    CityGraphics::Select(CityGraphicsMode::Performance, false);
    co_await NextFrame();
    Check(!camera->Require<ComicOutlineEffect>().Enabled(), "LIGHT_PROFILE_NO_OUTLINE");

    player->motor->DevelopmentOverride = true;
    for (const Vec2 axis : {Vec2{1, 0}, {0, 1}, {-1, 0}, {0, -1}}) {
        // Read before the movement begins, because the input is relative to the camera and the
        // camera may turn along with the player.
        const Vec3 forward = GroundForward(*camera);
        // The cross product gives the camera's right. With forward at (0, 0, 1), the axis {1, 0}
        // leads to (1, 0, 0).
        const Vec3 expected = forward * axis.y + Cross(Vec3::Up, forward) * axis.x;
        player->motor->DevelopmentMovement = axis;
        co_await Seconds(0.5);
        Check(Dot(player->Object().Forward(), expected) > 0.98f,
              fmt::format("CAMERA_RELATIVE_FACING_{}", axis));
    }
    // The movement is cleared before the override ends, so no old input is left in the motor.
    player->motor->DevelopmentMovement = Vec2::Zero;
    player->motor->DevelopmentOverride = false;
    co_await Shot("walking");
}

void NpcLifeSmokeTest::ReviewThrow()
{
    // The box is 1 m high and its centre lies 0.5 m down, so its top is exactly at height 0.
    const OnExit floor = AddSolid(TestFloor + Vec3::Down * 0.5f, {100, 1, 100});
    const OnExit wall = AddSolid({TestFloor.x, 2, WallZ}, {20, 4, 0.1});
    Vec3 position = TestFloor + Vec3::Up * 0.03f;
    // At the full 30 m/s a step of 0.02 s covers 0.6 m, six times the wall's thickness, so a step
    // that only tested its end point could jump across.
    Vec3 velocity = VehicleImpactMotion::Launch(Vec3::Forward * 30);
    float peak = position.y;
    bool landed = false;
    // At most 150 steps, or 3 s of flight. If it has not landed by then, the landing check fails
    // instead of the loop running on.
    for (int step = 0; step < 150 && !landed; ++step) {
        landed = VehicleImpactMotion::Step(position, velocity, 0.02f);
        peak = std::max(peak, position.y);
        Check(position.z < WallZ, "NO_THIN_WALL_TUNNEL");
    }
    Check(landed && position.y < 0.08f && peak > 0.4f, "BALLISTIC_LANDING");
    Check(VehicleImpactMotion::Launch(Vec3::Forward * 3).Length() <
              VehicleImpactMotion::Launch(Vec3::Forward * 20).Length(),
          "SPEED_SCALES_THROW");
}

Routine NpcLifeSmokeTest::ReviewImpact(Ref<NetworkVehicle> car)
{
    const Ref<NpcActor> citizen = Bystander(AmbientActivity::Walk);
    Vec3 spot = car->Position() + car->Object().Forward() * 2.2f;
    // The ray starts 3 m above the spot and is 8 m long, so it finds ground down to 5 m below the
    // car's height.
    const auto ground =
        Physics::Raycast(spot + Vec3::Up * 3, Vec3::Down, 8, Layers::Mask(Layers::Environment));
    // Must hold before the hit point is read, since a ray that found nothing has none.
    Check(ground, "VICTIM_GROUND");
    spot.y = ground->point.y + 0.03f;
    const PinnedCitizen onRoad(*citizen, spot);

    Bump(*car, 0.5f);
    Check(!citizen->Down(), "PARKING_NO_KNOCKDOWN");
    // Follows the slow bump on the same citizen, who has to be still standing for this hit to
    // count.
    Bump(*car, 9);
    Check(citizen->Down() && citizen->State().impulse.y > 3, "REAL_CAR_STARTS_FLIGHT");
    Check(!HitAsVehicle(*citizen, 50, 20), "NO_REPEAT_HIT_WHILE_DOWN");

    // The picture stalls the game, so a long frame counts as a short one.
    constexpr float LongestFrame = 0.05f;
    float peak = spot.y;
    bool pictured = false;
    // Watches for 1.6 s of counted time. A frame of 0.5 s adds only 0.05, so a stall cannot use up
    // the flight unseen.
    for (float watched = 0; watched < 1.6f; watched += std::min(Clock::Delta(), LongestFrame)) {
        const NpcFrame flying = citizen->State();
        peak = std::max(peak, flying.position.y);
        // Already falling but still more than 0.25 m above the spot, so the picture shows the
        // citizen in the air.
        const bool pastPeak = flying.impulse.y < 0 && flying.position.y > spot.y + 0.25f;
        // The exchange is reached only past the peak and is true just once, so one picture is
        // taken. It is started without waiting, so the loop goes on following the flight.
        if (pastPeak && !std::exchange(pictured, true))
            Run(Shot("impact"));
        co_await NextFrame();
    }
    CheckQuietly(pictured, "IMPACT_PICTURE");
    const NpcFrame landed = citizen->State();
    Check(peak > spot.y + 0.3f && FlatDistance(landed.position, spot) > 1,
          "NPC_AIRBORNE_AND_FORWARDS");
    // Resting means almost no vertical impulse. The height may lie up to 0.12 m below the start,
    // which leaves room for uneven ground.
    Check(std::abs(landed.impulse.y) < 0.01f && landed.position.y >= spot.y - 0.12f,
          "NPC_LANDED_NOT_FLOATING");
    co_await Shot("landed");
    co_await Until([&] { return !citizen->Down(); }, "NPC_RECOVERY", 12);
}

} // namespace Zolvan
