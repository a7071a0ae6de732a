#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Marks where a visitor stands before a campus.
class UniversitySite final : public Component {
public:
    std::string campusId;
    std::string chunkId;
    /// A point on the facade, and the direction out of it.
    Vec3 facade;
    Vec3 forward;

    Vec3 Approach() const { return Position(); }
};

} // namespace Zolvan
