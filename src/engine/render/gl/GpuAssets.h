#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/BackgroundWork.h"
#include "engine/render/gl/RenderTarget.h"

namespace Zolvan {

struct GpuMesh {
    struct Range {
        size_t first = 0;
        size_t count = 0;
    };

    GlObject layout{GlObject::Kind::VertexArray};
    GlObject vertices{GlObject::Kind::Buffer};
    GlObject indices{GlObject::Kind::Buffer};
    /// Bone weights, slots and blend shapes; empty for a rigid mesh.
    GlObject deformation;
    /// Of indices, by material slot.
    std::vector<Range> submeshes;
    uint32_t revision = 0;
};

struct GpuTexture {
    GlObject texture{GlObject::Kind::Texture};
    /// Takes the place of `texture` for a camera's target.
    RenderTarget target;
    uint32_t revision = 0;
    int baseLevel = 0;
    bool finestLevelOnly = false;
    bool anisotropic = false;
};

/// Builds meshes and textures in the background and keeps their copies on the device up to date.
class GpuAssets {
public:
    GpuAssets();

    /// While set, what is not built yet is built on the spot, so that nothing is left out.
    bool buildAtOnce = false;

    /// True when the data is there; otherwise it is on its way.
    bool Prepare(const std::shared_ptr<Mesh>& mesh) { return Request(mesh, mesh->data); }
    bool Prepare(const std::shared_ptr<Texture>& map) { return Request(map, map->pixels); }

    /// For a mesh that is prepared.
    const GpuMesh& Upload(Mesh& mesh);

    enum class Use : bool { World, Interface };
    /// Binds a prepared texture to the active unit. In the world the quality settings apply to it.
    void Bind(Texture& texture, Use use);

    RenderTarget& TargetOf(Texture& texture);

private:
    struct Vertex {
        Vec3 position;
        Vec2 uv;
        Color32 color;
        /// Three signed ten-bit fractions.
        uint32_t normal;
    };

    template <class Asset, class Content>
    bool Request(const std::shared_ptr<Asset>& asset, const LazyAsset<Content>& content);

    void UploadVertices(const MeshData& data, GpuMesh& gpu, GLenum usage);

    float mostAnisotropy = 1;
    /// Kept for its memory: particles and lines are uploaded every frame.
    std::vector<Vertex> packed;
    BackgroundWork builders;
};

template <class Asset, class Content>
bool GpuAssets::Request(const std::shared_ptr<Asset>& asset, const LazyAsset<Content>& content)
{
    if (content.Built())
        return true;
    if (buildAtOnce) {
        content.Get();
        return true;
    }
    if (!std::exchange(asset->buildRequested, true)) {
        builders.Add([wanted = std::weak_ptr(asset), &content] {
            if (const auto alive = wanted.lock())
                content.Get();
        });
    }
    return false;
}

} // namespace Zolvan
