/*
 * Seats a player on a bus or a metro train and takes them off again. A boarding request passes a
 * cooldown, then needs open doors, a player free to act, a door within reach and a free seat
 * before the replicated ride state is set. `ApplyRide`, the change callback of both states, then
 * takes or leaves the seat, and the Follow methods pose the rider from the shared clock. Leaving
 * writes a state with no vehicle but with an exit pose, which the same callback uses to put the
 * player outside.
 */
#include "game/session/rides/PlayerRides.h"

#include "engine/net/NetworkTransform.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Objects.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/population/transit/MetroLine.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/PlayerControls.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

/// Along the platform, from the station's centre.
constexpr float PlatformArrivalZ = -39;
/// From the heading of a bus to that of who steps off it, in degrees.
constexpr float AlightingTurn = 90;
constexpr double BoardingIntervalSeconds = 0.4;
constexpr double PortalIntervalSeconds = 0.6;

// Finds the lowest seat that no rider holds, searching the riders anew for each number. Occupancy
// lives only in the riders' own states, so there is no seat list to keep in step. Empty when every
// seat is taken.
template <class Holds>
std::optional<int> FirstFreeSeat(int seats, Holds holds)
{
    for (int seat = 0; seat < seats; ++seat) {
        if (!Objects::FindFirst<PlayerRides>(
                [&](PlayerRides& rider) { return holds(rider, seat); }))
            return seat;
    }
    return std::nullopt;
}

/// Empty unless the bus exists and stands with its doors open.
std::optional<BusPose> OpenBus(int bus)
{
    const Ref<CityBusTraffic> traffic = CityBusTraffic::Active();
    if (!traffic || !traffic->GetBus(bus))
        return std::nullopt;
    // Bus numbers start at 1 but `Evaluate` takes an index from 0, so bus 3 is evaluated as 2.
    const BusPose pose = traffic->Evaluate(CityBusTraffic::SharedTime(), bus - 1);
    return CityBusTraffic::BoardingOpen(pose) ? std::optional(pose) : std::nullopt;
}

/// The middle car; empty unless the train exists and stands with its doors open.
std::optional<MetroPose> OpenTrain(int train)
{
    const Ref<MetroLine> line = MetroLine::Active();
    // This also turns away train 0, the value of a player who is not riding, so `TryLeaveMetro`
    // needs no check of its own.
    if (!line || train < 1 || train > std::ssize(line->trains))
        return std::nullopt;
    const MetroPose pose = line->Evaluate(MetroLine::SharedTime(), train - 1, 0);
    return pose.Open() ? std::optional(pose) : std::nullopt;
}

} // namespace

bool PlayerRides::TryBoardBus(int bus)
{
    const std::optional<BusPose> pose = OpenBus(bus);
    if (!pose || !MayRide())
        return false;
    const Vec3 door = pose->position + pose->rotation * CityBusVisual::BoardingOffset;
    // The mask holds `Environment` alone, so whatever is on another layer between chest and door
    // does not prevent boarding.
    if (!WithinReach(door) || Physics::Linecast(player->interactor->InteractionOrigin(), door,
                                                Layers::Mask(Layers::Environment)))
        return false;

    const auto seat =
        FirstFreeSeat(CityBusVisual::Capacity, [bus](const PlayerRides& rider, int number) {
            // A rider without an active owner does not keep a seat taken.
            return rider.HasActiveOwner() && rider.Bus().bus == bus && rider.Bus().seat == number;
        });
    // Fields not named here go back to their defaults, which clears the exit request and exit pose
    // of an earlier ride.
    if (seat)
        busRide.Set({.bus = bus, .seat = *seat});
    return seat.has_value();
}

bool PlayerRides::TryLeaveBus()
{
    const std::optional<BusPose> pose = OpenBus(Bus().bus);
    if (!pose || !IsServer())
        return false;
    // `Active` can be dereferenced unchecked because `OpenBus` has just found the traffic.
    const std::optional<Vec3> exit = CityBusTraffic::Active()->TryExit(*player, *pose);
    // The bus number falls back to 0, which ends the ride, and the exit pose travels in the same
    // value. From a bus heading 30 degrees the player steps off facing 120. Without an exit the
    // state stays untouched, so a later call can try again.
    if (exit)
        busRide.Set(
            {.exit = *exit, .rotation = Quat::FromYaw(pose->rotation.Yaw() + AlightingTurn)});
    return exit.has_value();
}

void PlayerRides::TickBus()
{
    // An exit asked for while the doors are shut stays noted in the state and is tried again on
    // each call. A rider who is unconscious or detained is put off without having asked.
    if (player->InBus() && MustGetOff(Bus().exitRequested))
        TryLeaveBus();
}

void PlayerRides::FollowBus()
{
    const Ref<CityBusTraffic> traffic = CityBusTraffic::Active();
    if (!player->InBus() || !traffic)
        return;
    const BusPose pose = traffic->Evaluate(CityBusTraffic::SharedTime(), Bus().bus - 1);
    Object().SetPose(pose.position + pose.rotation * CityBusVisual::SeatOffset(Bus().seat),
                     pose.rotation);
}

bool PlayerRides::TryBoardMetro(int train)
{
    const std::optional<MetroPose> pose = OpenTrain(train);
    if (!pose || !MayRide() || !WithinReach(MetroLine::DoorPoint(*pose, train - 1)))
        return false;

    const auto seat =
        FirstFreeSeat(MetroLine::Capacity, [train](const PlayerRides& rider, int number) {
            return rider.IsServer() && rider.Metro().train == train && rider.Metro().seat == number;
        });
    if (seat)
        metroRide.Set({.train = train, .seat = *seat});
    return seat.has_value();
}

bool PlayerRides::TryLeaveMetro()
{
    const std::optional<MetroPose> pose = OpenTrain(Metro().train);
    if (!pose || !IsServer())
        return false;
    const auto exit = MetroLine::Active()->TryExit(*player, *pose, Metro().train - 1);
    // Unlike on a bus, the player keeps the heading of the vehicle.
    if (exit)
        metroRide.Set({.exit = *exit, .rotation = pose->rotation});
    return exit.has_value();
}

void PlayerRides::TickMetro()
{
    if (player->InMetroRide() && MustGetOff(Metro().requested))
        TryLeaveMetro();
}

void PlayerRides::FollowMetro()
{
    const Ref<MetroLine> line = MetroLine::Active();
    if (player->InMetroRide() && line)
        Object().SetPose(line->SeatPoint(MetroLine::SharedTime(), Metro().train - 1, Metro().seat));
}

bool PlayerRides::TryMetroPortal(int station, bool enter)
{
    const Ref<MetroLine> line = MetroLine::Active();
    if (!line || station < 0 || station >= std::ssize(line->stations) || !MayRide())
        return false;

    const MetroStation& stop = line->stations[station];
    // Reach is measured to the portal on the side the player is leaving; the point sent below lies
    // on the other side.
    const Vec3 portal = enter ? stop.entrance : stop.ExitPortal();
    if (Distance(Position(), portal) > PortalReach)
        return false;
    // The server only checks the request and names the destination. The move itself starts on the
    // owner's side, in `Transfer`.
    MetroTransferTargetRpc(Owner(),
                           enter ? stop.PlatformPoint(0, PlatformArrivalZ) : stop.entrance);
    return true;
}

void PlayerRides::OnCreated()
{
    player = Get<NetworkPlayer>();
}

bool PlayerRides::CanBoard() const
{
    using enum Engagement;
    const Ref<NetworkCombat> combat = Get<NetworkCombat>();
    return player->interactor && player->interactor->CanAct() && !player->DebugViewing() &&
           !(combat && combat->Stumbling()) &&
           !Engaged(Object(), {Training, RoleAction, Home, Venue});
}

bool PlayerRides::WithinReach(Vec3 door) const
{
    // The interactor is not checked here, so `MayRide` has to pass first, as it does in both
    // boarding methods.
    return Distance(player->interactor->InteractionOrigin(), door) <= DoorReach;
}

bool PlayerRides::MustGetOff(bool asked) const
{
    return IsServer() &&
           (asked || Engaged(Object(), {Engagement::Unconscious, Engagement::Detained}));
}

// Compares the replicated states with the ride this peer last applied, so a change that keeps the
// kind of ride, such as an exit request, does nothing. The old seat is left before a new one is
// taken, because `LeaveSeat` restores the colliders that `TakeSeat` suspends.
void PlayerRides::ApplyRide()
{
    const Ride ride =
        player->InBus() ? Ride::Bus : (player->InMetroRide() ? Ride::Metro : Ride::None);
    const Ride before = std::exchange(applied, ride);
    if (ride == before)
        return;

    if (before == Ride::Bus)
        LeaveSeat(Bus().exit, Bus().rotation);
    else if (before == Ride::Metro)
        LeaveSeat(Metro().exit, Metro().rotation);
    if (ride != Ride::None)
        TakeSeat();

    if (const Ref<ThirdPersonCamera>& camera = player->cameraController; camera && IsOwner()) {
        if (ride != Ride::Bus)
            camera->ResetView();
        if (before == Ride::Bus) {
            // Along the bus's side: behind the rider is the bus itself.
            camera->Turn(-AlightingTurn);
            camera->BlendFromCurrent();
        }
    }
}

void PlayerRides::TakeSeat()
{
    colliders.Suspend<Collider>(Object());
    Require<PlayerControls>().OnTransportChanged();
    player->Departing.Raise();
    // Only the call that matches the current ride has an effect; it puts the rider in the seat at
    // once.
    FollowBus();
    FollowMetro();
}

void PlayerRides::LeaveSeat(Vec3 exit, Quat rotation)
{
    // The move comes first, so that the colliders come back at the exit and not at the seat.
    Object().SetPose(exit, rotation);
    colliders.Restore();
    Require<PlayerControls>().OnTransportChanged();
    if (const Ref<NetworkTransform> sync = Get<NetworkTransform>())
        sync->TeleportNow();
}

void PlayerRides::HandleBoardBus(int bus)
{
    // The cooldown is tried first, so a request that follows within 0.4 seconds is dropped without
    // a notice. A refused attempt uses up the wait as well.
    if (busRequests.TryStart(BoardingIntervalSeconds) && !TryBoardBus(bus))
        BusNoticeTargetRpc(
            Owner(),
            "Подойдите к открытой передней двери. В автобусе должно быть свободное место.");
}

void PlayerRides::HandleExitBus()
{
    if (!player->InBus())
        return;
    // The flag must be set before `TickBus`, which reads it through `MustGetOff`.
    busRide.Edit([](BusRideState& ride) { ride.exitRequested = true; });
    TickBus();
}

void PlayerRides::HandleBoardMetro(int train)
{
    if (metroRequests.TryStart(BoardingIntervalSeconds) && !TryBoardMetro(train))
        BusNoticeTargetRpc(Owner(),
                           "Дождитесь поезда и подойдите к открытой двери среднего вагона.");
}

void PlayerRides::HandleExitMetro()
{
    if (!player->InMetroRide())
        return;
    metroRide.Edit([](MetroRideState& ride) { ride.requested = true; });
    TickMetro();
}

void PlayerRides::HandleMetroPortal(int station, bool enter)
{
    // Portals and boarding share one cooldown, so a boarding request within 0.6 seconds of an
    // accepted portal request is dropped too.
    if (metroRequests.TryStart(PortalIntervalSeconds))
        TryMetroPortal(station, enter);
}

void PlayerRides::ShowNotice(std::string text)
{
    player->ChatNotice(std::move(text));
}

void PlayerRides::Transfer(Vec3 point)
{
    player->Departing.Raise();
    if (const Ref<WorldChunkStreamer> streamer = WorldChunkStreamer::Active())
        streamer->TransferOwnerTo(point);
}

} // namespace Zolvan
