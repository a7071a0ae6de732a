#pragma once

#include "engine/core/Vec3.h"

#include <string>

namespace Zolvan {

class SceneObject;

inline constexpr const char* MedkitPickupName = "MedkitPickup";

/// What the interactor's ray finds of a usable object.
void AddPickTrigger(SceneObject& parent, Vec3 center, Vec3 size);

void BuildMedkitPickup(SceneObject& root);
void AddMedkitSpawner(SceneObject& parent, std::string name, Vec3 position);

/// For a doorway 1.6 m wide along x and 2.4 m high. `threshold` is the middle of its -z edge, and
/// the leaf swings out that way.
void AddDoor(SceneObject& parent, Vec3 threshold);

} // namespace Zolvan
