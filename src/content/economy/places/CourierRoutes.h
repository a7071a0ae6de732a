#pragma once

#include "engine/core/Vec3.h"

namespace Zolvan {

class SceneObject;

/// A dispatcher, a parcel depot and three delivery points in the yard of the starter room.
void AddStarterRoomCourierRoute(SceneObject& map);

constexpr Vec3 PlazaCourierPoint{6, 0.06, -17};
/// The courier on the plaza, who sends a parcel into the mosque.
void AddCityCourierRoute(SceneObject& map);

} // namespace Zolvan
