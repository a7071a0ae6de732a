#pragma once

#include "engine/core/Color.h"
#include "engine/core/Vec3.h"

#include <memory>
#include <string>

namespace Zolvan {

class LineRenderer;
class Material;
class SceneObject;
class WorldText;

/// Small parts that players, dummies and incidents have in common.
namespace Fittings {

/// Soft-edged and blended: sparks, blood, tracers, water and smoke.
const std::shared_ptr<Material>& EffectsMaterial();

/// A caption in the air, which the game turns to the viewer.
WorldText& AddLabel(SceneObject& parent, std::string text, float height, float emSize, Color color);
/// A jet of water between two points, switched off.
LineRenderer& AddWaterJet(SceneObject& parent, std::string name);
/// The body-sized trigger that attacks and damage zones find.
void AddHitbox(SceneObject& body, float radius);

} // namespace Fittings

} // namespace Zolvan
