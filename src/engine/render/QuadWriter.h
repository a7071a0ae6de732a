#pragma once

#include "engine/render/Mesh.h"

namespace Zolvan {

/// Refills a mesh with quads, keeping its memory. For geometry that changes from frame to frame.
class QuadWriter {
public:
    /// Creates the mesh when it is null.
    explicit QuadWriter(std::shared_ptr<Mesh>& mesh)
        : data((mesh ? mesh : mesh = Mesh::Create("Quads", {}))->Edit())
    {
        data.positions.clear();
        data.uvs.clear();
        data.colors.clear();
        data.submeshes.resize(1);
        data.submeshes[0].clear();
    }

    /// Every fourth corner closes a quad; they go clockwise.
    void Corner(Vec3 position, Vec2 uv, Color32 color)
    {
        data.positions.push_back(position);
        data.uvs.push_back(uv);
        data.colors.push_back(color);
        if (data.positions.size() % 4 != 0)
            return;
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3})
            data.submeshes[0].push_back(uint32_t(data.positions.size()) - 4 + corner);
    }

private:
    MeshData& data;
};

} // namespace Zolvan
