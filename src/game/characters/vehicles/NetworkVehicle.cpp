/*
 * Runs a drivable vehicle on the server and shows its state to clients. On a network tick the
 * driver's peer sends its input; the server filters it through the gate, hands what is still in
 * force to the physics and publishes the motion less often. Motion and dents travel as replicated
 * values whose callbacks time the throttle response and reshape the body. Requested resets,
 * abandoned vehicles and those lost in water all go back through ReturnToSpawn, which needs a
 * spawn pose set beforehand.
 */
#include "game/characters/vehicles/NetworkVehicle.h"

#include "engine/core/Log.h"
#include "engine/net/NetworkClock.h"
#include "engine/net/NetworkConnection.h"
#include "engine/net/NetworkObject.h"
#include "engine/net/NetworkTransform.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Objects.h"
#include "game/characters/vehicles/VehicleDeformation.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include "game/world/WaterSurface.h"
#include <algorithm>

namespace Zolvan {

namespace {

/// A held input is repeated this often, so that one lost packet does not let it expire.
constexpr uint32_t RepeatTicks = 3;
constexpr float PedalDown = 0.1f;
constexpr float StandingKph = 0.2f;
constexpr double MotionSeconds = 0.1;

constexpr double DentSeconds = 0.25;
constexpr float DentReach = 8;
/// A contact whose normal is steeper is with the ground or on the roof.
constexpr float SteepestDentNormal = 0.65f;
constexpr float GentlestDentSpeed = 2.5f;
constexpr float FullDentSpeed = 18.5f;
constexpr float GentlestDentJolt = 0.6f; ///< The vehicle's own change of speed, m/s.

constexpr double ResetSeconds = 1;
constexpr float ResetReach = 8;
constexpr float FastestResetKph = 3;
constexpr float OverturnedUpY = 0.25f;
constexpr Vec3 SpawnHalfSize{0.95f, 0.65f, 2.25f};
constexpr float SpawnBoxHeight = 0.8f;
constexpr float SpawnPlayerDistance = 3;
constexpr float LostDepth = 3; ///< Beyond a swimmer's reach.

bool WorthTelling(const VehicleMotion& now, const VehicleMotion& told)
{
    // A full stop is told however small the step: going from 0.05 km/h to 0 is under the 0.1
    // threshold, yet without it clients would keep showing a crawl.
    return now.Braking != told.Braking || std::abs(now.Speed - told.Speed) > 0.1f ||
           std::abs(now.Steering - told.Steering) > 0.2f || (now.Speed == 0 && told.Speed != 0);
}

Ref<NetworkPlayer> PlayerOf(const NetworkConnection& connection)
{
    for (const auto& object : connection.Objects()) {
        if (const auto player = object ? object->Get<NetworkPlayer>() : nullptr)
            return player;
    }
    return nullptr;
}

} // namespace

bool NetworkVehicle::AllowsDriver(const Ref<NetworkObject>& driver) const
{
    // The check for an empty driver matters while no owner is registered, as two empty references
    // would otherwise match.
    return !PrivateCar() || (driver && driver == RegisteredOwner());
}

void NetworkVehicle::InitializeSpawn(const VehicleSpawnPoint& marker)
{
    spawnPose = marker.Object().WorldPose();
    spawnId = marker.stableId;
}

void NetworkVehicle::InitializePrivateCar(const Ref<NetworkObject>& owner)
{
    privateCar.Set(true);
    registeredOwner.Set(owner);
    spawnPose = Object().WorldPose();
    // Being non-empty is what counts here: it lets the car be reset on request and fetched out of
    // deep water.
    spawnId = "personal-car";
}

void NetworkVehicle::OnCreated()
{
    physics = Require<VehiclePhysics>();
    seat = Require<VehicleSeat>();
    Require<RigidBody>().Collided.Subscribe(*this, &NetworkVehicle::DentFrom);
}

void NetworkVehicle::OnServerStarted()
{
    physics->SetSimulation(true);
    ClearInput();
}

void NetworkVehicle::OnClientStarted()
{
    if (Dentable())
        deformation = Object().GetOrAdd<VehicleDeformation>();
    // Dents that arrived before the deformation existed were not drawn, so they are applied now.
    ShowDents();
}

void NetworkVehicle::OnNetworkStopped()
{
    if (physics)
        physics->SetSimulation(false);
}

void NetworkVehicle::OnNetworkTick()
{
    SendInput();
    if (!IsServer())
        return;

    seat->ServerTick();
    // Asked anew each tick, so an input older than 0.2 s turns into Stop even when no further
    // packet comes.
    physics->SetInput(seat->DriverIsFit() ? gate.InForce(Clock::Unscaled())
                                          : VehicleInputState::Stop);
    // What follows runs at most once in 0.1 s, while the input above is applied on every tick.
    if (!motionReports.TryStart(MotionSeconds))
        return;
    PublishMotion();
    if (LostInWater() && SpawnPlaceFree(nullptr))
        ReturnToSpawn();
}

void NetworkVehicle::SendInput()
{
    const auto driver = seat->LocalDriver();
    if (!driver) {
        // Forgetting the last input makes the next driver's first one go out at once, even if it
        // is the same.
        lastSent.reset();
        return;
    }

    const VehicleInputState input = driver->Require<VehicleInputController>().Current().Clamped();
    const uint32_t tick = NetworkClock::LocalTick();
    // An idle hover car must not be stopped: its handbrake lands it.
    const bool repeats = input.Active() || physics->hovercraft;
    // A changed input goes out at once, an unchanged active one every third tick. An unchanged
    // idle one is not repeated: it expires on the server into the same standstill.
    if (lastSent == input && !(repeats && tick - lastSendTick >= RepeatTicks))
        return;

    // Only a fresh press at rest starts the clock; holding the throttle down must not restart it
    // before the vehicle moves.
    const bool wasPressed = lastSent && lastSent->Throttle > PedalDown;
    if (input.Throttle > PedalDown && !wasPressed && std::abs(motion->Speed) < StandingKph)
        responseStarted = Clock::Unscaled();
    SubmitInputServerRpc(input, tick);
    lastSent = input;
    lastSendTick = tick;
    ++sentInputs;
}

bool NetworkVehicle::AcceptInput(const ConnectionPtr& sender, VehicleInputState input,
                                 uint32_t sequence)
{
    // The gate comes last because accepting changes it: an input from somebody who is not driving
    // must not use up the tick or advance the sequence.
    const bool accepted =
        seat->IsDrivenBy(sender) && seat->DriverIsFit() &&
        gate.Accept(input, sequence, NetworkClock::LocalTick(), Clock::Unscaled());
    ++(accepted ? acceptedInputs : rejectedInputs);
    return accepted;
}

void NetworkVehicle::ClearInput()
{
    // This also forgets the last sequence, so the next input is taken whatever its number.
    gate.Clear();
    physics->SetInput(VehicleInputState::Stop);
}

void NetworkVehicle::PublishMotion()
{
    const VehicleInputState input = gate.Latest();
    const VehicleMotion now{physics->SignedSpeed() * KphPerMetreASecond, physics->SteeringAngle(),
                            seat->Driver() && (input.Brake > PedalDown || input.Handbrake)};
    // The comparison is with the last published motion, not the last measured one, so slow changes
    // add up until they are told.
    if (!WorthTelling(now, Motion()))
        return;
    motion.Set(now);
    ++motionUpdates;
}

void NetworkVehicle::MeasureResponse()
{
    // Runs when a new motion value arrives. The start time is cleared below, so each press is
    // measured once.
    if (!responseStarted || std::abs(motion->Speed) <= StandingKph)
        return;
    lastResponseMs = float((Clock::Unscaled() - *responseStarted) * 1000);
    responseStarted.reset();
    Log::Info("ZOLVAN_VEHICLE_RESPONSE_MS {}", lastResponseMs);
}

bool NetworkVehicle::Dentable() const
{
    return !physics->twoWheeler && !physics->watercraft;
}

void NetworkVehicle::DentFrom(const Collision& collision)
{
    const int layer = collision.other->Object().Layer();
    // Impulse divided by mass is the change of speed: a 1200 kg car needs an impulse of 720 to
    // reach 0.6 m/s. The floor of 1 keeps a tiny mass from inflating it.
    if ((layer != Layers::Environment && layer != Layers::Vehicle) ||
        std::abs(collision.normal.y) > SteepestDentNormal ||
        collision.impulse / std::max(physics->Body()->Mass(), 1.0f) < GentlestDentJolt)
        return;
    // Only the speed along the normal counts, so scraping along a wall dents little. Closing at
    // 10.5 m/s gives a severity of 0.5; at 2.5 or less nothing is left to apply.
    const float closing = std::abs(Dot(collision.normal, collision.relativeVelocity));
    ApplyDentOnServer(collision.point,
                      Math::InverseLerp(GentlestDentSpeed, FullDentSpeed, closing));
}

bool NetworkVehicle::ApplyDentOnServer(Vec3 point, float severity)
{
    const Vec3 local = Object().PointToLocal(point);
    // The cooldown is tried last, so a refused hit does not start it and block a real one for the
    // next quarter of a second.
    if (!IsServer() || !Dentable() || !std::isfinite(severity) || severity <= 0 ||
        !local.IsFinite() || local.Length() > DentReach ||
        KremlinPeaceZone::Crosses(Position(), point, physics->PeaceRadius()) ||
        !newDents.TryStart(DentSeconds))
        return false;

    dents.Edit([&](VehicleDents& value) { value.Add(VehicleDents::ZoneAt(local), severity); });
    return true;
}

void NetworkVehicle::ShowDents()
{
    if (deformation)
        deformation->Apply(Dents());
}

void NetworkVehicle::RequestDevelopmentReset()
{
    if (IsClient())
        ResetServerRpc();
}

void NetworkVehicle::HandleReset(const ConnectionPtr& sender)
{
    const auto requester = PlayerOf(*sender);
    // The requester is looked up from the connection, not taken from the message. Only the one who
    // drives is told of a refusal; others are ignored silently.
    if (!requester || !MayReset(*requester) || !SpawnPlaceFree(requester)) {
        if (seat->IsDrivenBy(sender))
            seat->TellDriver("Для возврата остановитесь. Место стоянки должно быть свободно.");
        return;
    }
    // Tried after the checks, so a refused request does not delay the next.
    if (!resets.TryStart(ResetSeconds))
        return;
    ReturnToSpawn();
}

void NetworkVehicle::ReturnIfLeft()
{
    const auto standsBy = [this](const NetworkPlayer& player) {
        return player.IsServer() && Distance(player.Position(), Position()) <= ResetReach;
    };
    if (!PrivateCar() && !seat->Driver() && !Objects::FindFirst<NetworkPlayer>(standsBy) &&
        SpawnPlaceFree(nullptr))
        ReturnToSpawn();
}

void NetworkVehicle::ReturnToSpawn()
{
    // The input goes first, or one still in force could drive the vehicle off its place for up to
    // 0.2 s.
    ClearInput();
    physics->PlaceAtRest(spawnPose);
    // Must follow the placing, as clients jump to the pose the body has now.
    AnnounceTeleport();
    Log::Info("ZOLVAN_VEHICLE_RESET {}", spawnId);
}

bool NetworkVehicle::MayReset(const NetworkPlayer& requester) const
{
    const Ref<NetworkObject> driver = seat->Driver();
    // A vehicle tipped by more than about 75 degrees is not under way at any speed, so one sliding
    // on its roof can still be reset.
    const bool underWay = physics->SpeedKph() > FastestResetKph && Object().Up().y > OverturnedUpY;
    return !spawnId.empty() && AllowsDriver(requester.NetObject()) &&
           (!driver || driver == requester.NetObject()) &&
           Distance(requester.Position(), Position()) <= ResetReach && !underWay;
}

bool NetworkVehicle::LostInWater() const
{
    if (spawnId.empty() || seat->Driver())
        return false;
    const auto level = WaterSurface::Sample(Position());
    return level && Position().y < *level - LostDepth;
}

bool NetworkVehicle::SpawnPlaceFree(const Ref<NetworkPlayer>& requester) const
{
    std::vector<Ref<Collider>> found;
    // The box is 1.9 m wide, 1.3 m high and 4.5 m long; on level ground it spans 0.15 to 1.45 m
    // above the spawn point.
    Zolvan::Physics::OverlapBox(spawnPose.position + Vec3::Up * SpawnBoxHeight, SpawnHalfSize,
                                spawnPose.rotation, found,
                                Layers::Mask(Layers::Vehicle, Layers::Player));
    // The vehicle's own colliders do not count, so it can be reset while standing on its place.
    const auto inTheWay = [&](const Ref<Collider>& collider) {
        return !collider->Object().IsUnder(Object()) &&
               !(requester && collider->Object().IsUnder(requester->Object()));
    };
    const auto standsThere = [&](const NetworkPlayer& player) {
        return requester != &player && player.IsServer() &&
               Distance(player.Position(), spawnPose.position) < SpawnPlayerDistance;
    };
    return std::ranges::none_of(found, inTheWay) && !Objects::FindFirst<NetworkPlayer>(standsThere);
}

void NetworkVehicle::AnnounceTeleport()
{
    if (IsServer())
        Require<NetworkTransform>().TeleportNow();
}

} // namespace Zolvan
