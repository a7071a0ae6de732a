/*
 * Places the driver's camera on a boom behind a pivot that trails the seat's camera target. Until
 * Bind has supplied a seat and a look area, OnLate does nothing. Each late update settles yaw and
 * pitch first, from the player's turn or from recentring, since they set the direction of the
 * boom. It then smooths the pivot, fits the boom to the free length and moves the object to the
 * resulting pose.
 */
#include "game/characters/cameras/VehicleCameraController.h"

#include "game/characters/cameras/CameraBoom.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include <algorithm>

namespace Zolvan {

namespace {

constexpr float InitialPitch = 16;
constexpr float TwoWheelerDistance = 4.2f;
constexpr float TwoWheelerHeight = 0.3f;
constexpr double RecentreAfterSeconds = 2;
constexpr float RecentreAboveKph = 8;
constexpr float RecentreSmoothSeconds = 0.8f;
constexpr float RecentreDegreesPerSecond = 45;
constexpr float PivotRate = 18;
constexpr float FollowRate = 12;
constexpr float ReturnSpeed = 6;
constexpr CameraBoom Boom{0.25f, 0.08f, Layers::Mask(Layers::Environment)};

} // namespace

void VehicleCameraController::Bind(const Ref<VehicleSeat>& driven,
                                   const Ref<TouchLookArea>& lookArea)
{
    seat = driven;
    look = lookArea;
    look->ResetInput();
    yaw = seat->Object().Yaw();
    pitch = InitialPitch;
    yawVelocity = 0;
    // Binding counts as a look, so recentring waits out its delay from here too.
    lastLook = Clock::Unscaled();
    smoothedPivot = seat->cameraTarget->Position();
    clearance = OnTwoWheeler() ? TwoWheelerDistance : distance;
}

void VehicleCameraController::OnLate()
{
    if (!seat || !look)
        return;

    Orbit();
    const float seconds = Clock::Delta();
    const Quat rotation = Quat::Euler(pitch, yaw, 0);
    const Vec3 back = rotation * Vec3::Back;
    smoothedPivot =
        Lerp(smoothedPivot, seat->cameraTarget->Position(), Math::Decay(PivotRate, seconds));
    const Vec3 pivot = smoothedPivot + Vec3::Up * (OnTwoWheeler() ? TwoWheelerHeight : height);
    const float length = OnTwoWheeler() ? TwoWheelerDistance : distance;
    const float free = Boom.FreeLength(pivot, back, length);
    // An obstacle shortens the boom at once, but it lengthens by only 6 a second: from 2 back to 7
    // takes about 0.83 s.
    clearance = std::min(free, clearance + ReturnSpeed * seconds);

    const Vec3 goal = pivot + back * clearance;
    const float share = Math::Decay(FollowRate, seconds);
    // With the boom shortened the position jumps to the goal, as easing could leave the camera
    // beyond the obstacle for some frames.
    Object().SetPose(free < length ? goal : Lerp(Position(), goal, share),
                     Slerp(Rotation(), rotation, share));
}

void VehicleCameraController::Orbit()
{
    const auto driver = seat->LocalDriver();
    const Vec2 turn = driver && driver->ModalOpen() ? Vec2{} : look->ConsumeDelta() * sensitivity;
    yaw += turn.x;
    pitch = Math::Clamp(pitch - turn.y, minimumPitch, maximumPitch);
    // The player's turn discards the recentring speed, so a later recentring starts from rest.
    if (turn != Vec2{}) {
        yawVelocity = 0;
        lastLook = Clock::Unscaled();
    }
    if (Clock::Unscaled() - lastLook <= RecentreAfterSeconds ||
        std::abs(seat->Vehicle()->Motion().Speed) <= RecentreAboveKph)
        return;

    // The smoothing closes a gap at about its size over the smoothing time, so capping the gap
    // caps the speed.
    constexpr float WidestGap = RecentreDegreesPerSecond * RecentreSmoothSeconds;
    // The widest gap is 45 * 0.8 = 36 degrees, so a vehicle facing 120 degrees away counts as 36.
    const float gap =
        Math::Clamp(Math::DeltaAngle(yaw, seat->Object().Yaw()), -WidestGap, WidestGap);
    yaw = Math::SmoothDamp(yaw, yaw + gap, yawVelocity, RecentreSmoothSeconds, Clock::Delta());
}

bool VehicleCameraController::OnTwoWheeler() const
{
    return seat->Vehicle()->Physics()->twoWheeler;
}

} // namespace Zolvan
