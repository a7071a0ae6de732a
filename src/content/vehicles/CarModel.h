#pragma once

#include "content/vehicles/CarShape.h"
#include "content/vehicles/VehiclePaint.h"
#include "engine/scene/SceneObject.h"
#include <vector>

namespace Zolvan {

class Renderer;

/// What is seen of a car: the body and wheels in three levels of detail, and the lamps. It has no
/// collider, so it also serves for vehicles that are moved by hand.
struct CarModel {
    /// Front left, front right, and so on back; each stands at its hub.
    std::vector<Ref<SceneObject>> wheels;
    std::vector<Ref<Renderer>> headlamps;
    std::vector<Ref<Renderer>> tailLamps;

    /// Builds it directly under `root`. The shape must live as long as the program.
    static CarModel AddTo(SceneObject& root, const CarShape& shape, const Livery& livery);
};

/// A bar with two blue lamps on the roof.
std::vector<Ref<Renderer>> AddBeacons(SceneObject& root, const CarShape& shape);

} // namespace Zolvan
