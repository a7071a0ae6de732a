#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Marks where a visitor stands before the Tandem building.
class TandemSite final : public Component {
public:
    /// A point on the facade, and the direction out of it.
    Vec3 facade;
    Vec3 forward;

    Vec3 Approach() const { return Position(); }
};

} // namespace Zolvan
