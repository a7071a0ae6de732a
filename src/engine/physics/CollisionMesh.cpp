/*
 * Checks a triangle list and builds Bullet's search tree over it once, in the constructor. The
 * tree reads the mesh's own vectors, so they must stay in place for as long as it lives.
 */
#include "engine/physics/CollisionMesh.h"

#include "engine/physics/internal/CollisionMeshTree.h"

#include <algorithm>
#include <stdexcept>

namespace Zolvan {

CollisionMesh::Tree::Tree(const CollisionMesh& mesh)
{
    btIndexedMesh part;
    // Leftover indices are dropped: 7 give 2 triangles.
    part.m_numTriangles = int(mesh.indices.size() / 3);
    part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(mesh.indices.data());
    part.m_triangleIndexStride = 3 * sizeof(uint32_t);
    part.m_numVertices = int(mesh.vertices.size());
    part.m_vertexBase = reinterpret_cast<const unsigned char*>(mesh.vertices.data());
    part.m_vertexStride = sizeof(Vec3);
    part.m_vertexType = PHY_FLOAT;
    triangles.addIndexedMesh(part, PHY_INTEGER);
    shape = std::make_unique<btBvhTriangleMeshShape>(&triangles, true);
}

CollisionMesh::CollisionMesh(std::vector<Vec3> vertexList, std::vector<uint32_t> indexList)
    : vertices(std::move(vertexList)), indices(std::move(indexList))
{
    if (std::ranges::any_of(indices, [&](uint32_t index) { return index >= vertices.size(); }))
        throw std::out_of_range("A collision mesh names a vertex that it does not have");
    // Shrinking may move the data, so it comes before the tree takes its pointers.
    vertices.shrink_to_fit();
    indices.shrink_to_fit();
    // Fewer than three indices leave the tree null.
    if (indices.size() >= 3)
        tree = std::make_unique<Tree>(*this);
}

CollisionMesh::~CollisionMesh() = default;

} // namespace Zolvan
