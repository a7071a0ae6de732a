#pragma once

#include "engine/core/Bounds.h"
#include "engine/scene/SceneObject.h"
#include <string>
#include <vector>

namespace Zolvan {

class Renderer;

/// How the figure of a driver sits or stands, in the vehicle's frame.
struct RiderPosture {
    Vec3 hips;
    float lean = 0; ///< Degrees forward.
    /// From the hips; the left ones mirror them.
    Vec3 rightHand;
    Vec3 rightFoot;
};

/// What makes a model drivable. Performance is given as accelerations in m/s², from which the
/// torques and springs follow for any mass and wheel size.
struct Chassis {
    std::string vehicleName;
    float mass = 1200;
    float acceleration = 4.8f;
    float braking = 5;
    float maxSpeedKph = 90;
    Bounds hull;
    /// What is shown for each wheel, standing at its hub; two make a two-wheeler.
    std::vector<Ref<SceneObject>> wheels;
    float wheelRadius = 0;
    std::vector<Ref<Renderer>> headlamps;
    std::vector<Ref<Renderer>> tailLamps;
    RiderPosture rider;

    /// Adds the body, the wheels, the seat, the lights and the networking to a template's root.
    void AddTo(SceneObject& root) const;
};

} // namespace Zolvan
