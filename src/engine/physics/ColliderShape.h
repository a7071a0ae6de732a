#pragma once

#include "engine/core/Pose.h"

#include <memory>
#include <variant>

namespace Zolvan {

class CollisionMesh;

struct BoxShape {
    Vec3 size{1, 1, 1};
};

struct SphereShape {
    float radius = 0.5f;
};

/// Along local y. The height includes both round ends.
struct CapsuleShape {
    float radius = 0.5f;
    float height = 2;
};

struct MeshShape {
    std::shared_ptr<const CollisionMesh> mesh;
};

/// A collider's geometry, before its object's scale.
using ColliderShape = std::variant<BoxShape, SphereShape, CapsuleShape, MeshShape>;

} // namespace Zolvan
