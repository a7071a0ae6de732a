#pragma once

#include "engine/core/Pose.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Zolvan {

/// Triangles to collide with, and their search tree. It never changes, so a worker thread can
/// build it and any number of colliders can share it.
class CollisionMesh {
public:
    struct Tree;

    /// Three indices a triangle, in either winding. Throws when an index names no vertex.
    CollisionMesh(std::vector<Vec3> vertices, std::vector<uint32_t> indices);
    ~CollisionMesh();

    const std::vector<Vec3>& Vertices() const { return vertices; }

    /// Null for a mesh without triangles.
    Tree* SearchTree() const { return tree.get(); }

private:
    std::vector<Vec3> vertices;
    std::vector<uint32_t> indices;
    std::unique_ptr<Tree> tree;
};

} // namespace Zolvan
