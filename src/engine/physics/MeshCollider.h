#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/CollisionMesh.h"

#include <memory>
#include <utility>

namespace Zolvan {

/// A hollow surface of triangles, for ground and buildings. It is never part of a rigid body.
class MeshCollider final : public Collider {
public:
    const std::shared_ptr<const CollisionMesh>& Mesh() const { return shape.mesh; }
    void SetMesh(std::shared_ptr<const CollisionMesh> value)
    {
        shape.mesh = std::move(value);
        ShapeChanged();
    }

    ColliderShape Shape() const override { return shape; }

private:
    MeshShape shape;
};

} // namespace Zolvan
