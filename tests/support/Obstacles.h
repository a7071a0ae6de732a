#pragma once

#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"

namespace Zolvan {

/// The layer that the game calls "Environment".
constexpr int ObstacleLayer = 9;

inline BoxCollider& AddBox(Vec3 center, Vec3 size, Quat rotation = {})
{
    SceneObject& object = SceneObject::Create("Box");
    object.SetLayer(ObstacleLayer);
    object.SetPose(center, rotation);
    auto& box = object.Add<BoxCollider>();
    box.SetSize(size);
    return box;
}

/// A slab whose top passes through the point.
inline BoxCollider& AddGround(Vec3 top = {}, Quat tilt = {})
{
    return AddBox(top + tilt * Vec3::Down, {2000, 2, 2000}, tilt);
}

/// A square of one-metre tiles, two triangles each, in the object's horizontal plane.
inline MeshCollider& AddTiles(Vec3 center, int tilesAcross, Quat rotation = {})
{
    std::vector<Vec3> vertices;
    std::vector<uint32_t> indices;
    const uint32_t row = tilesAcross + 1;
    for (uint32_t corner = 0; corner < row * row; ++corner) {
        vertices.push_back(Vec3(corner % row, 0, corner / row) -
                           Vec3(1, 0, 1) * (tilesAcross / 2.0f));
        if (corner % row > 0 && corner > row)
            indices.insert(indices.end(), {corner, corner - 1, corner - row, corner - 1,
                                           corner - row - 1, corner - row});
    }
    SceneObject& object = SceneObject::Create("Tiles");
    object.SetLayer(ObstacleLayer);
    object.SetPose(center, rotation);
    auto& tiles = object.Add<MeshCollider>();
    tiles.SetMesh(std::make_shared<CollisionMesh>(vertices, indices));
    return tiles;
}

} // namespace Zolvan
