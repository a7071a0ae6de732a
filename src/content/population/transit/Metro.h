#pragma once

#include <vector>

namespace Zolvan {

class SceneObject;
struct CityMapPlace;

/// The line with its stations, tunnels and trains, in the map scene.
void AddMetro(SceneObject& map);

/// The stations' street entrances.
std::vector<CityMapPlace> MetroPlaces();

} // namespace Zolvan
