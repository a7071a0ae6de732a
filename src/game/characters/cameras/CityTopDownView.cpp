/*
 * Decides in each late stage whether the top-down or the third-person camera runs, and feeds the
 * top-down one. `Bind` must come first: it sets up the components that `Refresh` relies on.
 * `Refresh` picks the camera from ownership, debug viewing and the metro, and `Track` then passes
 * on the target, its speed and any need to jump.
 */
#include "game/characters/cameras/CityTopDownView.h"

#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "game/characters/cameras/ComicOutlineEffect.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/cameras/TopDownFollowCamera.h"
#include "game/characters/cameras/VehicleCameraController.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/population/transit/MetroLine.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include "game/world/graphics/CityGraphics.h"
#include <algorithm>

namespace Zolvan {

namespace {

constexpr Vec3 StationHalfSize{25, 7, 75};
constexpr float FullZoomSpeed = 25;
/// A target that moved farther in one frame was teleported.
constexpr float SnapDistance = 35;

} // namespace

bool CityTopDownView::InStation(Vec3 position)
{
    const auto line = MetroLine::Active();
    return line && std::ranges::any_of(line->stations, [&](const MetroStation& station) {
               // In the station's own axes, so that a rotated station works too. The absolute
               // value covers both sides, which makes the box 50 by 14 by 150 m.
               const Vec3 offset = Abs(Pose{station.center, station.rotation}.ToLocal(position));
               return offset.x < StationHalfSize.x && offset.y < StationHalfSize.y &&
                      offset.z < StationHalfSize.z;
           });
}

void CityTopDownView::Bind(const Ref<NetworkPlayer>& owner)
{
    player = owner;
    view = Require<Camera>();
    view->fieldOfView = 48;
    follow = Object().GetOrAdd<TopDownFollowCamera>();
    follow->Offset = {0, 9.5f, -6.5f};
    follow->SpeedForMaxZoom = FullZoomSpeed;
    follow->MaxExtraHeight = 5;
    follow->ObstacleMask = Layers::Mask(Layers::Environment);
    outline = Object().GetOrAdd<ComicOutlineEffect>();
    Refresh();
}

void CityTopDownView::OnDisabled()
{
    worldViewActive = false;
    // This may run before `Bind`, when there is no follow camera yet.
    if (follow)
        follow->SetEnabled(false);
}

void CityTopDownView::Refresh()
{
    if (!player)
        return;

    outline->SetEnabled(CityGraphics::Outlines());
    const bool viewing = player->IsOwner() && view->Enabled() && !player->DebugViewing();
    const bool metro = player->InMetroRide() || InStation(player->Position());
    // Keeps the previous state, so that `Track` can tell when the view has just come back.
    const bool wasActive = std::exchange(worldViewActive, viewing && !metro);
    follow->SetEnabled(worldViewActive);
    // When the owner is not viewing, both this camera and the top-down one are off.
    if (const auto thirdPerson = Get<ThirdPersonCamera>())
        thirdPerson->SetEnabled(viewing && metro);
    if (const auto driving = Get<VehicleCameraController>())
        driving->SetEnabled(false);
    if (worldViewActive)
        Track(!wasActive);
}

void CityTopDownView::Track(bool resumed)
{
    const auto vehicle = player->VehicleSeat() ? player->VehicleSeat()->Vehicle() : nullptr;
    const auto bus = player->PassengerBus();
    // A vehicle goes before a bus, and a bus before the player's own figure.
    SceneObject& target = vehicle ? vehicle->Object() : bus ? bus->Object() : player->Object();
    float moved = 0;
    // A new target leaves `moved` at 0 and is set without a snap, so the camera glides over to it.
    if (lastTarget == &target)
        moved = Distance(lastPosition, target.Position());
    else
        follow->SetTarget(target, vehicle ? vehicle->Physics()->Body() : nullptr, false);

    // A bus is measured by its movement: 0.3 m in 0.02 s is 15 m/s. The cap keeps a jump from
    // counting as a huge speed. On foot it stays 0, which means no extra height; a negative value
    // would make the follow camera read the body instead.
    float speed = 0;
    if (vehicle)
        speed = std::abs(vehicle->Motion().Speed) / KphPerMetreASecond;
    else if (bus && Clock::Delta() > 0)
        speed = std::min(moved / Clock::Delta(), FullZoomSpeed);
    follow->SpeedOverrideMetresPerSecond = speed;

    // After a pause or a teleport, a glide would sweep across the city.
    if (resumed || moved > SnapDistance)
        follow->SnapToTarget();
    lastTarget = target;
    lastPosition = target.Position();
    view->farClip = CityGraphics::TopDownDrawDistance();
}

} // namespace Zolvan
