#pragma once

#include "engine/scene/SceneObject.h"

namespace Zolvan {

/// An ellipse on the water, with its axes along world x and z.
struct SailingLoop {
    Vec3 center;
    Vec2 radii;

    /// Facing the way of rising angles.
    Pose At(double radians) const
    {
        const double cosine = std::cos(radians);
        const double sine = std::sin(radians);
        return {center + Vec3{radii.x * cosine, 0, radii.y * sine},
                Quat::LookRotation({-radii.x * sine, 0, radii.y * cosine})};
    }

    /// Wraps, so that it keeps its precision as a float.
    static float RockingClock(double time) { return static_cast<float>(std::fmod(time, 10'000)); }

    /// `heave` is in -1..1; the others are degrees.
    static void Rock(SceneObject& model, float heave, float pitch, float roll)
    {
        model.SetLocalPose(Vec3::Up * (0.045f * heave), Quat::Euler(pitch, 0, roll));
    }
};

} // namespace Zolvan
