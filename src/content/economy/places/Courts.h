#pragma once

#include <vector>

namespace Zolvan {

class SceneObject;
struct CityMapPlace;

/// The four sport courts west of the south quarter. They are networked, so they go in the map
/// scene.
void AddSportCourts(SceneObject& map);

/// Their gates.
std::vector<CityMapPlace> SportCourtPlaces();

} // namespace Zolvan
