#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// A line that can be walked from its first point to its last, in world space.
class WalkRoute : public Component {
public:
    std::vector<Vec3> points;
};

/// A route by the lake or over the bridge, found by its object's name.
class KabanWalkRoute final : public WalkRoute {};

/// A lane of the pedestrian street, or a link from it to another street.
class BaumanaRoute final : public WalkRoute {};

/// One section of the street of cafés, from its Kremlin end.
class ProfsoyuznayaRoute final : public WalkRoute {};

} // namespace Zolvan
