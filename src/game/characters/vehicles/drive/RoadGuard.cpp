/*
 * Holds a land vehicle in place until the server has loaded the road both beneath it and two
 * seconds ahead, and restores a vehicle that has fallen. `Admit` decides whether a step may be
 * simulated, switching the body through `SetReady`. `Watch` records grounded, upright poses and
 * returns the vehicle to the latest one after a long, deep fall.
 */
#include "game/characters/vehicles/drive/RoadGuard.h"

#include "engine/core/Log.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/shared/Layers.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {

namespace {

constexpr float LookAheadSeconds = 2;
constexpr float UprightUpY = 0.7f;
/// Both must be passed for a flight to count as a fall through the world.
constexpr float FallenSeconds = 1;
constexpr float FallenDepth = 8;
constexpr float SteepestRoadNormal = 0.65f;
constexpr Vec3 RecoveryLift{0, 0.15f, 0};

} // namespace

Vec3 RoadGuard::LookAhead() const
{
    const RigidBody& body = *vehicle.Body();
    // During a pause this stays the point stored at its start, so the wait is for the same road
    // whatever velocity the held body reports.
    return pausedFor.value_or(body.Position() + body.Velocity().Flat() * LookAheadSeconds);
}

bool RoadGuard::Admit()
{
    const auto streamer = WorldChunkStreamer::Active();
    if (!vehicle.watercraft && streamer && streamer->ServerRole()) {
        const ChunkScenePump& pump = *streamer->Pump();
        SetReady(pump.ServerRoadLoaded(vehicle.Body()->Position()) &&
                 pump.ServerRoadLoaded(LookAhead()));
    }
    return !Paused();
}

void RoadGuard::SetReady(bool ready)
{
    // `ready != Paused()` means that the wanted state already holds: ready and running, or not
    // ready and paused.
    if (!vehicle.Simulates() || vehicle.watercraft || ready != Paused())
        return;
    // The point is taken before the body is held, while its velocity still tells where it was
    // heading.
    pausedFor = ready ? std::nullopt : std::optional(LookAhead());
    vehicle.SetBodyFree(ready);
}

void RoadGuard::Watch(bool grounded)
{
    RigidBody& body = *vehicle.Body();
    if (grounded && (body.Rotation() * Vec3::Up).y > UprightUpY) {
        safePose = Pose{body.Position(), body.Rotation()};
        airborneSeconds = 0;
        return;
    }

    airborneSeconds += Clock::PhysicsStep;
    // With a safe pose at height 10, the vehicle must have been off its wheels or tilted for a
    // second and be at height 2 or lower. If the safe place is blocked, the timer runs on and the
    // next step tries again.
    if (!safePose || airborneSeconds < FallenSeconds ||
        body.Position().y > safePose->position.y - FallenDepth || !IsFreeGround(*safePose))
        return;

    // Placing forgets the safe pose, which is needed again should the vehicle fall before it lands.
    const Pose safe = *safePose;
    vehicle.PlaceAtRest({safe.position + RecoveryLift, safe.rotation});
    safePose = safe;
    vehicle.network->ClearInput();
    vehicle.network->AnnounceTeleport();
    ++recoveries;
    Log::Info("ZOLVAN_VEHICLE_ROAD_RECOVERED");
}

void RoadGuard::Reset()
{
    SetReady(true);
    safePose.reset();
    airborneSeconds = 0;
}

bool RoadGuard::IsFreeGround(const Pose& pose) const
{
    // The road there may have been unloaded since, or the place taken, so both are tested anew.
    // The ray reaches 2 m below the pose.
    const auto ground = Physics::Raycast(pose.position + Vec3::Up, Vec3::Down, 3,
                                         Layers::Mask(Layers::Environment));
    if (!ground || ground->normal.y < SteepestRoadNormal)
        return false;

    const auto hull = vehicle.Get<BoxCollider>();
    // The box is raised by the same lift as the recovery, to test the spot where the vehicle would
    // be put. Without a box collider the ground alone decides.
    return !hull ||
           !Physics::AnyInBox(pose.ToWorld(hull->Center()) + RecoveryLift,
                              hull->Size() * vehicle.Object().WorldScale() * 0.45f, pose.rotation,
                              Layers::Mask(Layers::Environment, Layers::Player, Layers::Vehicle));
}

} // namespace Zolvan
