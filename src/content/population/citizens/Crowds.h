#pragma once

#include "engine/scene/SceneObject.h"

/// The city's people. Each function takes the root of the scene that they live in.
namespace Zolvan::Crowds {

constexpr Vec3 ClothingStandPoint{-14, 0, -150};

void AddLivingDistrict(SceneObject& map);
void AddServiceStaff(SceneObject& map);
void AddClothingStand(SceneObject& map);

// Chunks. Both old streets have sections 0 to 2.
void AddProfsoyuznayaByDay(SceneObject& chunk, int section);
void AddProfsoyuznayaByNight(SceneObject& chunk, int section);
void AddBaumana(SceneObject& chunk, int section);
void AddTowerVisitors(SceneObject& chunk);
void AddRobots(SceneObject& chunk);

/// Those who stroll at the sights outside the centre, and guard its bases. Nothing for other
/// chunks.
void AddVisitors(SceneObject& chunk);

} // namespace Zolvan::Crowds
