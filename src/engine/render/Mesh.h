#pragma once

#include "engine/render/LazyAsset.h"
#include "engine/render/MeshData.h"

#include <memory>
#include <optional>
#include <string>

namespace Zolvan {

struct GpuMesh;

/// Named geometry that renderers share. It may be made on any thread; edit it on the main one.
class Mesh {
public:
    using Recipe = LazyAsset<MeshData>::Recipe;

    static std::shared_ptr<Mesh> Create(std::string name, MeshData data);

    /// The recipe runs at most once, on any thread, when something first needs the data. A process
    /// that draws starts it in the background; a dedicated server never runs it.
    static std::shared_ptr<Mesh> FromRecipe(std::string name, Recipe recipe);

    /// With its bounds known beforehand, the mesh is built only when a camera comes near it.
    static std::shared_ptr<Mesh> FromRecipe(std::string name, const Bounds& bounds, Recipe recipe);

    Mesh(std::string name, MeshData data);
    Mesh(std::string name, Recipe recipe);

    const std::string& Name() const { return name; }

    /// Builds the data when it is not built yet. Safe on any thread.
    const MeshData& Data() const { return data.Get(); }
    bool Built() const { return data.Built(); }

    /// The data, to be changed before the frame is drawn.
    MeshData& Edit();
    /// Counts the calls of `Edit`.
    uint32_t Revision() const { return revision; }

    /// Builds the data unless `BoundsKnown`. Main thread only.
    const Bounds& LocalBounds() const;
    bool BoundsKnown() const { return bounds || Built(); }
    size_t VertexCount() const { return Data().positions.size(); }
    size_t TriangleCount() const { return Data().TriangleCount(); }
    size_t SubmeshCount() const { return Data().submeshes.size(); }

    std::shared_ptr<Mesh> Copy(std::string copyName) const;

private:
    friend class GpuAssets;

    std::string name;
    LazyAsset<MeshData> data;
    uint32_t revision = 0;
    mutable std::optional<Bounds> bounds;
    bool buildRequested = false;
    std::shared_ptr<GpuMesh> uploaded;
};

} // namespace Zolvan
