/*
 * Follows a target at a fixed offset that rises with speed. Each late stage smooths the extra
 * height first, then places the camera from it and turns it to the focus. Both smoothings keep a
 * velocity between frames, which has to be cleared whenever the camera jumps or the target
 * changes.
 */
#include "game/characters/cameras/TopDownFollowCamera.h"

#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include <algorithm>

namespace Zolvan {

namespace {

constexpr float ProbeRadius = 0.22f;
constexpr float WallGap = 0.08f;
constexpr float NearestToFocus = 0.25f;
constexpr float ShortestSmoothing = 0.01f;

} // namespace

void TopDownFollowCamera::OnCreated()
{
    if (const auto camera = Get<Camera>())
        camera->occlusionCulling = true;
}

void TopDownFollowCamera::SetTarget(Ref<SceneObject> target, Ref<RigidBody> vehicleBody, bool snap)
{
    Target = std::move(target);
    SpeedRigidbody = std::move(vehicleBody);
    StopSmoothing();
    if (snap)
        SnapToTarget();
}

void TopDownFollowCamera::SnapToTarget()
{
    if (!Target)
        return;
    // Must be set before `WantedPlacement`, which builds on it.
    extraHeight = WantedExtraHeight();
    StopSmoothing();
    LookFrom(WantedPlacement().position);
}

void TopDownFollowCamera::OnLate()
{
    const float seconds = Clock::Delta();
    if (!Target || seconds <= 0)
        return;

    extraHeight = Math::SmoothDamp(extraHeight, WantedExtraHeight(), zoomVelocity,
                                   std::max(ZoomSmoothTime, ShortestSmoothing), seconds);
    const Placement wanted = WantedPlacement();
    // Behind an obstacle the camera jumps to the free spot, because a glide could pass through the
    // wall. With the velocity cleared, the next glide starts from rest.
    if (wanted.obstructed) {
        followVelocity = {};
        return LookFrom(wanted.position);
    }
    LookFrom(SmoothDamp(Position(), wanted.position, followVelocity,
                        std::max(SmoothTime, ShortestSmoothing), seconds));
}

float TopDownFollowCamera::WantedExtraHeight() const
{
    float speed = SpeedOverrideMetresPerSecond;
    // A negative override means that the body's horizontal speed is used.
    if (speed < 0)
        speed = SpeedRigidbody ? SpeedRigidbody->Velocity().Flat().Length() : 0;
    // At 10 m/s, with 25 for the full zoom and 5 m at most, this gives 2 m. The lower bound
    // prevents a division by zero.
    return Math::Clamp01(speed / std::max(SpeedForMaxZoom, 0.1f)) * std::max(MaxExtraHeight, 0.0f);
}

TopDownFollowCamera::Placement TopDownFollowCamera::WantedPlacement() const
{
    const Vec3 offset = Offset.WithY(std::max(Offset.y, 0.1f) + extraHeight);
    const auto hit =
        Physics::SphereCast(Focus(), ProbeRadius, offset, offset.Length(), ObstacleMask);
    if (!hit)
        return {Focus() + offset, false};
    // A hit at 3 m puts the camera at 2.92 m; it comes no closer than 0.25 m, so a direction to
    // look in remains.
    return {Focus() + offset.Normalized() * std::max(hit->distance - WallGap, NearestToFocus),
            true};
}

void TopDownFollowCamera::LookFrom(Vec3 position)
{
    Object().SetPosition(position);
    const Vec3 view = Focus() - position;
    if (view.Length() < 0.001f)
        return;
    // A view straight down is parallel to `Up` and would leave the roll undefined, so `Forward`
    // becomes the top of the picture.
    const bool straightDown = view.Flat().LengthSquared() < 1e-6f;
    Object().SetRotation(Quat::LookRotation(view, straightDown ? Vec3::Forward : Vec3::Up));
}

void TopDownFollowCamera::StopSmoothing()
{
    followVelocity = {};
    zoomVelocity = 0;
}

} // namespace Zolvan
