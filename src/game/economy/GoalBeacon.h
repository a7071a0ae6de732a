#pragma once

#include "engine/core/Color.h"

#include <string>

namespace Zolvan {

class LineRenderer;
class NetworkPlayer;
class SceneObject;
class WorldText;

/// The pieces of a marker that shows its owner where to go. Lengths in metres.
namespace GoalBeacon {

LineRenderer& AddRing(SceneObject& beacon, Color color, float radius, float height, float width);
WorldText& AddLabel(SceneObject& beacon, std::string name, float height, float characterSize);
void FaceCamera(WorldText& label, const NetworkPlayer& viewer);

} // namespace GoalBeacon
} // namespace Zolvan
