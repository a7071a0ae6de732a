/*
 * Settles on the server who is at the wheel, and shows the outcome where the state arrives.
 * TryInteractOnServer lets a player in or out, ServerTick removes a driver who is gone or unfit,
 * and both write through SetState. A changed state reaches ApplyState, which unbinds the old
 * driver, puts them down at the exit and binds the new one. OnLate then carries the driver along
 * with the seat. Getting out depends on FindWayOut, which looks for footing and room around the
 * exit points; the same search picks the place from which the seat can be reached.
 */
#include "game/characters/vehicles/VehicleSeat.h"

#include "engine/net/NetworkConnection.h"
#include "engine/net/NetworkObject.h"
#include "engine/net/NetworkTransform.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Objects.h"
#include "game/characters/appearance/CharacterLookPresentation.h"
#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/conflict/army/ArmyVehicle.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include "game/world/WaterSurface.h"
#include <algorithm>

namespace Zolvan {

namespace {

constexpr double ExitSeconds = 0.3;
constexpr double EjectionSeconds = 0.5;
// The upward part of the ground's normal: 0.7 is a slope of about 45 degrees.
constexpr float SteepestFootingNormal = 0.7f;
constexpr float FootLift = 0.12f;
constexpr float DeepestStep = 1.7f;
constexpr float BodyHeight = 1.8f;
constexpr float ElbowRoom = 0.8f;

/// The room that a driver looks for: with some to spare, or else just enough to stand in.
struct Room {
    float inwards; ///< From the exit point towards the hull.
    float radius;
};
// Tried in order: the second is 0.35 m closer to the hull and narrower, for a vehicle beside a
// wall.
constexpr Room Rooms[] = {{0, 0.36f}, {0.35f, 0.31f}};

constexpr LayerMask Ground = Layers::Mask(Layers::Environment);
constexpr LayerMask Things =
    Layers::Mask(Layers::Environment, Layers::Vehicle, Layers::Interactable);
constexpr LayerMask ThingsAndPeople = Things | Layers::Mask(Layers::Player);

bool IsInjured(const Component& player)
{
    const auto health = player.Get<NetworkHealth>();
    // A player without a health component counts as uninjured.
    return health && !health->Injuries().CanDrive();
}

bool IsDrunk(const Component& player)
{
    const auto lifestyle = player.Get<NetworkLifestyle>();
    return lifestyle && lifestyle->Intoxication() > 0;
}

bool IsLive(const ConnectionPtr& connection)
{
    return connection && connection->IsActive() && connection->IsAuthenticated();
}

} // namespace

Ref<NetworkPlayer> VehicleSeat::LocalDriver() const
{
    const auto driver = Driver();
    return driver && driver->IsOwner() ? driver->Get<NetworkPlayer>() : nullptr;
}

bool VehicleSeat::DriverIsFit() const
{
    const auto driver = Driver();
    return driver && driver->Require<NetworkHealth>().IsAlive() && !IsInjured(*driver);
}

bool VehicleSeat::IsDrivenBy(const ConnectionPtr& connection) const
{
    // False on a client, whatever the connection, so only the server can act on it.
    return IsServer() && IsLive(connection) && Driver() && Driver()->Owner() == connection;
}

Vec3 VehicleSeat::InteractionPositionFrom(Vec3 origin) const
{
    const Vec3 door = InteractionPosition();
    // People do not count: they move on, and a client does not know where all of them are.
    const auto way = FindWayOut(false);
    // If nothing is free, or the first exit is, the door stays the place to interact.
    if (!way || way->exit == 0)
        return door;
    const Vec3 outside = way->footing + Vec3::Up;
    const bool isNearer = Distance(origin, outside) < Distance(origin, door);
    // The other side is offered when it is nearer, or when the surroundings block the line to the
    // door.
    return isNearer || Physics::Linecast(origin, door, Ground) ? outside : door;
}

bool VehicleSeat::IsAvailableFor(const PlayerInteractor& player) const
{
    // A taken seat is available only to the one in it, who needs it to get out.
    if (Driver())
        return Driver() == player.NetObject();
    return vehicle->AllowsDriver(player.NetObject()) &&
           (!Get<ArmyVehicle>() || Require<ServiceVehicle>().Allows(player));
}

std::string VehicleSeat::ActionTextFor(const PlayerInteractor& player) const
{
    if (Driver() && Driver() == player.NetObject())
        return exitAction;
    if (IsInjured(player))
        return "За руль после лечения";
    return IsDrunk(player) ? "За руль после отрезвления" : enterAction;
}

bool VehicleSeat::TryInteractOnServer(PlayerInteractor& player)
{
    if (!IsServer())
        return false;
    // The same interaction gets a driver out, so it comes before the tests for entering, which do
    // not apply to them.
    if (Driver() && Driver() == player.NetObject())
        return TryExitOnServer(player.Owner());
    if (!MayEnter(player)) {
        ++rejectedEntries;
        return false;
    }
    ++acceptedEntries;
    SetState({.Driver = player.NetObject()});
    return true;
}

bool VehicleSeat::MayEnter(const PlayerInteractor& player) const
{
    const Vec3 origin = player.InteractionOrigin();
    // The distance is taken to the point that InteractionPositionFrom gives, so a player can also
    // get in from the far side when the door is blocked.
    return !IsInjured(player) && !IsDrunk(player) && IsAvailableFor(player) &&
           IsLive(player.Owner()) && player.CanAct() &&
           !Engaged(player.Object(), {Engagement::Home, Engagement::Venue}) &&
           vehicle->Physics()->SpeedKph() <= maximumEnterKph &&
           Distance(origin, InteractionPositionFrom(origin)) <= enterDistance &&
           player.CanReachOnServer(*this);
}

void VehicleSeat::RequestExit()
{
    // Only a request: the server checks the sender, the speed and the room again.
    if (LocalDriver())
        ExitServerRpc();
}

void VehicleSeat::HandleExit(const ConnectionPtr& sender)
{
    // Ready is asked first because TryExitOnServer also fails during the cooldown, and a quick
    // second press would then bring up the notice for no reason.
    if (IsDrivenBy(sender) && exits.Ready() && !TryExitOnServer(sender)) {
        TellDriver(
            "Для выхода остановитесь, выполните посадку и освободите место рядом с транспортом.");
    }
}

void VehicleSeat::TellDriver(const std::string& text)
{
    if (Driver())
        NoticeTargetRpc(Driver()->Owner(), text);
}

void VehicleSeat::ShowNotice(std::string text)
{
    if (const auto driver = LocalDriver())
        driver->Require<VehicleInputController>().SetNotice(std::move(text));
}

bool VehicleSeat::TryExitOnServer(const ConnectionPtr& sender)
{
    // The cooldown starts before the speed is tested, so a refusal for speed uses it up too. A
    // sender who is not the driver does not start it.
    const bool mayLeave = IsDrivenBy(sender) && exits.TryStart(ExitSeconds) &&
                          vehicle->Physics()->SpeedKph() <= maximumExitKph;
    const auto exit = mayLeave ? TryExitPosition() : std::nullopt;
    if (!exit) {
        ++rejectedExits;
        return false;
    }
    // Names no driver, which frees the seat, and carries the place where ApplyState puts the old
    // one down.
    SetState({.Exit = *exit, .ExitRotation = Quat::FromYaw(Object().Yaw())});
    return true;
}

std::optional<Vec3> VehicleSeat::TryExitPosition() const
{
    // A hovercraft has to be down and nearly still in height, however slowly it moves.
    if (vehicle->Physics()->hovercraft && !vehicle->Physics()->HoverLanded())
        return std::nullopt;
    const auto way = FindWayOut(true);
    return way ? std::optional(way->footing) : std::nullopt;
}

std::optional<VehicleSeat::WayOut> VehicleSeat::FindWayOut(bool amongPeople) const
{
    // An overturned car holds its own floor up high.
    const float floor = std::min(Position().y, Require<Collider>().WorldBounds().min.y);
    // Room matters more than dry ground: a wide place in the water is taken before a narrow one on
    // land. Within one width, a land vehicle tries all its exits for dry ground before any for
    // water.
    for (const auto& [inwards, radius] : Rooms) {
        // Whoever has driven into the water swims, unless there is dry ground to step on.
        for (const bool maySwim : {vehicle->Physics()->watercraft, true}) {
            for (size_t exit = 0; exit < exitPoints.size(); ++exit) {
                const Vec3 point = MoveTowards(exitPoints[exit]->Position(), Position(), inwards);
                // With the floor at 9.8 the lowest footing is 8.1, so nobody is set down at the
                // foot of a bridge or a high wall.
                const auto footing = FootingAt(point, floor - DeepestStep, maySwim);
                if (footing && HasRoomAt(*footing, radius, amongPeople))
                    return WayOut{exit, *footing};
            }
        }
    }
    return std::nullopt;
}

std::optional<Vec3> VehicleSeat::FootingAt(Vec3 point, float lowest, bool maySwim) const
{
    const Vec3 above = point + Vec3::Up * BodyHeight;
    // The ray starts 1.8 m above the point, to find ground that is higher than the exit, and ends
    // at the lowest footing.
    const auto ground = Physics::Raycast(above, Vec3::Down, above.y - lowest, Ground);
    if (ground && ground->normal.y >= SteepestFootingNormal)
        return ground->point + Vec3::Up * FootLift;
    // Ground that is missing or too steep leads here, and water is then accepted only if swimming
    // is allowed.
    const auto level = maySwim ? WaterSurface::Deep(point) : std::nullopt;
    if (level && *level > lowest)
        return point.WithY(*level - WaterSurface::SwimmerDepth);
    return std::nullopt;
}

bool VehicleSeat::HasRoomAt(Vec3 footing, float radius, bool amongPeople) const
{
    const auto driver = Driver();
    std::vector<Ref<Collider>> found;
    // With a radius of 0.36 the capsule spans 0.04 to 1.86 m above the footing, so level ground
    // below does not count as an obstacle.
    Physics::OverlapCapsule(footing + Vec3::Up * 0.4f, footing + Vec3::Up * 1.5f, radius, found,
                            amongPeople ? ThingsAndPeople : Things);
    const auto inTheWay = [&](const Ref<Collider>& collider) {
        // The driver sits in the vehicle, and their own colliders must not block their way out.
        return !driver || !collider->Object().IsUnder(driver->Object());
    };
    // Other players' bodies may have no collider on this peer.
    const auto standsThere = [&](const NetworkPlayer& player) {
        // The height is compared as well, so a player on another floor is not in the way.
        return player.IsServer() && player.NetObject() != driver &&
               std::abs(player.Position().y - footing.y) < BodyHeight &&
               FlatDistance(player.Position(), footing) < ElbowRoom;
    };
    // The line at the end, 1 m up, keeps a driver from getting out through a wall into free space
    // behind it.
    return std::ranges::none_of(found, inTheWay) &&
           !(amongPeople && Objects::FindFirst<NetworkPlayer>(standsThere)) &&
           !Physics::Linecast(Position() + Vec3::Up, footing + Vec3::Up, Ground);
}

void VehicleSeat::ServerTick()
{
    if (!taken)
        return;

    // The taken flag is still set when the driver's object has gone, which is how a seat left
    // behind is noticed and freed.
    const auto driver = Driver();
    if (!driver || !driver->IsSpawned() || !IsLive(driver->Owner()))
        return SetState({});
    if (DriverIsFit())
        return;

    // Cleared on each tick, so an unfit driver cannot keep driving while the vehicle slows down
    // enough for the exit.
    vehicle->ClearInput();
    // Tried at most twice a second. The wait is longer than ExitSeconds, so one try here does not
    // block the next.
    if (ejections.TryStart(EjectionSeconds) && vehicle->Physics()->SpeedKph() <= maximumExitKph)
        TryExitOnServer(driver->Owner());
}

void VehicleSeat::SetState(VehicleSeatState next)
{
    taken = bool(next.Driver);
    // Whoever drives next must not inherit the last driver's input.
    vehicle->ClearInput();
    state.Set(std::move(next));
}

void VehicleSeat::OnCreated()
{
    vehicle = Require<NetworkVehicle>();
}

void VehicleSeat::OnLate()
{
    // A driver's object can arrive after the state that names it.
    const auto driver = Driver();
    // Applies the state again once the driver can be found, as no new change would announce it.
    if (displayedDriver != driver)
        ApplyState();
    if (driver)
        driver->Object().SetPose(driverSeat->WorldPose());
}

void VehicleSeat::Changed()
{
    ApplyState();
    StateChanged.Raise();
}

void VehicleSeat::ApplyState()
{
    const auto driver = Driver();
    if (displayedDriver != driver) {
        // Kept aside because Unbind empties displayedDriver.
        const auto previous = displayedDriver;
        Unbind();
        // An exit of zero means that none was given, as when the driver vanished, and the player
        // is left where they are.
        if (previous && state->Exit != Vec3::Zero)
            PutDown(previous->Object());
        displayedDriver = driver;
        if (driver)
            driver->Require<NetworkPlayer>().SetVehicleSeat(this);
    }

    // The figure at the wheel is optional, but the binding above is needed either way.
    if (!occupiedVisual)
        return;
    occupiedVisual->SetActive(bool(driver));
    if (driver)
        DressFigure(*driver);
}

void VehicleSeat::PutDown(SceneObject& player) const
{
    player.SetPose(state->Exit, state->ExitRotation);
    // Comes after the new pose, so that the exit is what the jump leads to.
    player.Require<NetworkTransform>().TeleportNow();
}

void VehicleSeat::DressFigure(const NetworkObject& driver) const
{
    if (const auto look = driver.Get<CharacterLookPresentation>())
        look->ApplyTo(occupiedVisual->Child(0));
    if (const auto wardrobe = driver.Get<NetworkWardrobe>())
        wardrobe->RefreshAppearance();
}

void VehicleSeat::Unbind()
{
    // Emptied at once, so a second call finds no driver and does nothing.
    const auto driver = std::exchange(displayedDriver, nullptr);
    const auto player = driver ? driver->Get<NetworkPlayer>() : nullptr;
    // The player may have reached another seat before this one heard of the exit.
    if (player && player->VehicleSeat() == this)
        player->SetVehicleSeat(nullptr);
}

} // namespace Zolvan
