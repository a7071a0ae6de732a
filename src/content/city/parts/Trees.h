#pragma once

#include "content/city/site/Site.h"

namespace Zolvan {

enum class Tree : uint8_t { Linden, Birch, Poplar, Spruce, Bush };

namespace Trees {

/// A tree with a solid trunk. Its size, turn and tone follow from where it stands.
void Plant(Site& site, Vec3 position, Tree kind);

/// A row of them beside a path, on ground that they claim.
void Row(Site& site, std::span<const Vec2> path, float spacing, float offset, Tree kind);

/// A row of lindens, each an object fine enough to be stood under. From farther off, neighbours are
/// drawn as one mesh.
void AddSpecimenRow(SceneObject& parent, const std::vector<Vec3>& positions, float scale);

} // namespace Trees
} // namespace Zolvan
