/*
 * Orbits a pivot by yaw and pitch, which the look area changes. In each late stage
 * `CurrentFraming` chooses pivot and distance for walking, bus or metro, `CameraBoom` tells how
 * much of that distance is free, and the camera is placed at the end. `currentDistance` carries
 * over between frames, so that the boom can grow back gradually.
 */
#include "game/characters/cameras/ThirdPersonCamera.h"

#include "engine/core/Log.h"
#include "engine/render/Renderer.h"
#include "game/characters/cameras/CameraBoom.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include <algorithm>

namespace Zolvan {

namespace {

constexpr double BlendSeconds = 0.5;
constexpr float BlendRate = 12;

// A rider looks out of a metro car from the seat, and sees a bus from outside. Metres.
constexpr float MetroPivotHeight = 1.45f;
constexpr float MetroDistance = 0.38f;
constexpr float BusPivotHeight = 3.5f;
constexpr float BusDistance = 11;
/// Keeps the boom over the roof, on a slope too. Degrees.
constexpr float BusLowestPitch = 6;

/// On a shorter boom the player's own head would fill the view.
constexpr float FigureClearance = 0.6f;

} // namespace

void ThirdPersonCamera::ResetView()
{
    // Enabling or `ConfigureCityView` may call this before the references are checked. New
    // settings are kept, and `OnCreated` applies them.
    if (!configured || !target)
        return;
    if (lookInput)
        lookInput->ResetInput();
    yaw = target->Yaw();
    pitch = Math::Clamp(initialPitch, minPitch, maxPitch);
    currentDistance = distance;
}

void ThirdPersonCamera::Turn(float degrees)
{
    yaw = Math::Repeat(yaw + degrees, 360);
}

void ThirdPersonCamera::BlendFromCurrent()
{
    transitionUntil = Clock::Unscaled() + BlendSeconds;
}

void ThirdPersonCamera::ConfigureCityView()
{
    distance = 4.5f;
    initialPitch = 14;
    pivotOffset = {};
    ResetView();
}

void ThirdPersonCamera::OnCreated()
{
    // The layer matters because the boom ignores only `Player`; on another layer the target could
    // block its own camera.
    if (!target || !lookInput || target->Layer() != Layers::Player) {
        Log::Error(
            "ThirdPersonCamera: назначьте Target и Look Input; Target должен быть на слое Player.");
        return SetEnabled(false);
    }
    player = target->GetInParents<NetworkPlayer>();
    configured = true;
    ResetView();
}

void ThirdPersonCamera::OnDisabled()
{
    // Otherwise the figure would stay invisible to the camera that takes over.
    ShowFigure(true);
    if (lookInput)
        lookInput->ResetInput();
}

void ThirdPersonCamera::OnLate()
{
    if (!configured || !target || !lookInput)
        return;

    // Taken even while the look area is inactive, and then dropped, so that it cannot turn the
    // view later.
    const Vec2 turn = lookInput->ConsumeDelta() * sensitivity;
    if (lookInput->ActiveAndEnabled()) {
        Turn(turn.x);
        pitch = Math::Clamp(pitch - turn.y, minPitch, maxPitch);
    }

    const Framing framing = CurrentFraming();
    const Quat rotation = Quat::Euler(pitch, yaw, 0);
    // Only the boom is held at the lowest pitch. On a bus with a pitch of -10 the camera stays 6
    // degrees above the pivot and still looks up by 10.
    const Vec3 back = Quat::Euler(std::max(pitch, framing.lowestPitch), yaw, 0) * Vec3::Back;
    const CameraBoom boom{collisionRadius, collisionPadding,
                          obstacleMask & ~Layers::Mask(Layers::Player)};
    const float free = boom.FreeLength(framing.pivot, back, framing.distance);
    // Shortens at once, so that no obstacle comes between, but grows at `returnSpeed`: from 1 m to
    // 4 m takes 0.6 s at 5 m/s.
    currentDistance = std::min(free, currentDistance + returnSpeed * Clock::Delta());
    ShowFigure(currentDistance >= FigureClearance);

    const Vec3 position = framing.pivot + back * currentDistance;
    // The glide needs a boom that is free over its whole length. Near an obstacle the camera goes
    // straight to its place, as a position in between could lie inside the obstacle.
    if (Clock::Unscaled() < transitionUntil && free >= framing.distance) {
        const float share = Math::Decay(BlendRate, Clock::Delta());
        Object().SetPose(Lerp(Position(), position, share), Slerp(Rotation(), rotation, share));
    } else {
        Object().SetPose(position, rotation);
    }
}

ThirdPersonCamera::Framing ThirdPersonCamera::CurrentFraming() const
{
    if (player && player->InMetroRide())
        return {player->Position() + Vec3::Up * MetroPivotHeight, MetroDistance};
    if (const auto bus = player ? player->PassengerBus() : nullptr)
        return {bus->Position() + Vec3::Up * BusPivotHeight, BusDistance, BusLowestPitch};
    return {target->Position() + pivotOffset, distance};
}

void ThirdPersonCamera::ShowFigure(bool shown)
{
    // An empty list means that the figure is shown, so this returns when nothing would change.
    if (shown == hiddenFigure.empty())
        return;
    if (const auto figure = !shown && player ? player->Object().Find("Visual") : nullptr)
        hiddenFigure = figure->GetAllInChildren<Renderer>(Inactive::Include);
    // The same renderers that were hidden are restored. Some may have been destroyed since.
    for (const Ref<Renderer>& renderer : hiddenFigure) {
        if (renderer)
            renderer->forceOff = !shown;
    }
    if (shown)
        hiddenFigure.clear();
}

} // namespace Zolvan
