#pragma once

#include <vector>

namespace Zolvan {

class SceneObject;
struct CityMapPlace;

// Each of these goes into the city's map scene, whose root stands at the world's origin.

/// The standing incidents, the bank, and the four service calls with incidents of their own.
void AddIncidents(SceneObject& map);
void AddWeaponVendors(SceneObject& map);
void AddTrainingDummies(SceneObject& map);

std::vector<CityMapPlace> WeaponVendorPlaces();

} // namespace Zolvan
