/*
 * Works out a camera's axes, projection and side planes once, then tests boxes against them.
 */
#include "engine/render/CameraView.h"

#include "engine/render/Camera.h"

namespace Zolvan {

CameraView::CameraView(const Camera& camera)
    : position(camera.Position()), right(camera.Object().Right()), up(camera.Object().Up()),
      forward(camera.Object().Forward()), nearClip(camera.nearClip), farClip(camera.farClip),
      layerMask(camera.layerMask), occlusionCulling(camera.occlusionCulling)
{
    const float aspect = camera.Aspect();
    const float halfHeight = std::tan(Math::Radians(camera.fieldOfView / 2));
    halfExtent = {halfHeight * aspect, halfHeight};
    // The view part only rotates, so positions must have the camera's position subtracted first.
    viewProjection = Mat4::Perspective(camera.fieldOfView, aspect, nearClip, farClip) *
                     Mat4::Compose({}, camera.Rotation().Inverse());

    // Perpendicular to the left edge: forward - right * halfExtent.x gives a dot product of 0. The
    // length is not 1, but only the sign is used.
    sideNormals[0] = forward * halfExtent.x + right;
    sideNormals[1] = forward * halfExtent.x - right;
    sideNormals[2] = forward * halfExtent.y + up;
    sideNormals[3] = forward * halfExtent.y - up;
}

bool CameraView::Sees(const Bounds& box) const
{
    const Vec3 center = box.Center() - position;
    const Vec3 half = box.HalfSize();
    for (const Vec3 normal : sideNormals) {
        // The second term is the box's reach along the normal, so a box is rejected only when
        // wholly outside.
        if (Dot(center, normal) + Dot(half, Abs(normal)) < 0)
            return false;
    }
    return Dot(center, forward) - Dot(half, Abs(forward)) <= farClip;
}

} // namespace Zolvan
