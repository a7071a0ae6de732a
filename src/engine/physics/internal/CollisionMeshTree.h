#pragma once

#include "engine/physics/CollisionMesh.h"

#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>

namespace Zolvan {

/// Bullet's view of a mesh's arrays, which must outlive it.
struct CollisionMesh::Tree {
    explicit Tree(const CollisionMesh& mesh);

    btTriangleIndexVertexArray triangles;
    std::unique_ptr<btBvhTriangleMeshShape> shape;
};

} // namespace Zolvan
