#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// A box around its object that keeps rain and snow out.
class WeatherShelter final : public Component {
public:
    /// In the object's own units.
    Vec3 size = Vec3::One;
    /// Above 0 it cuts the upright edges off: |x| + |z| must stay below it.
    float cornerSum = 0;

    /// Whether any enabled shelter holds the point.
    static bool Contains(Vec3 point);
};

} // namespace Zolvan
