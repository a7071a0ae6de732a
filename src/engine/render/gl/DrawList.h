#pragma once

#include "engine/render/Graphics.h"
#include "engine/render/VisibleSet.h"
#include "engine/render/gl/DrawState.h"
#include "engine/render/gl/GpuAssets.h"
#include "engine/render/gl/Programs.h"
#include "engine/render/gl/ShadowMap.h"
#include "engine/render/gl/ViewLighting.h"

namespace Zolvan {

class SkinRenderer;

/// Turns a view's renderers into sorted draws, and issues them.
class DrawList {
public:
    DrawList(GpuAssets& assets, Programs& programs, Graphics::FrameStatistics& statistics);

    /// Adds to the statistics what drawing the view would cost, without touching the device.
    void Estimate(const VisibleSet& visible, const CameraView& view);

    void Build(const VisibleSet& visible, const CameraView& view, const ViewLighting& lighting,
               const ShadowMap& shadows, const FrameUniforms& frame);

    void DrawShadows(size_t cascade, const Mat4& projection);
    void DrawOpaque() { Issue(opaque, nullptr); }
    void DrawBlended() { Issue(blended, nullptr); }

private:
    struct Overrides;

    /// What the draws of one renderer share.
    struct Instance {
        const GpuMesh* mesh = nullptr;
        Mat4 model;
        bool mirrored = false;
        bool receivesShadows = false;
        ViewLighting::Selection lights;
        /// Null for a rigid mesh. Its matrices are in `bones`.
        const SkinRenderer* skin = nullptr;
        size_t firstBone = 0;
        size_t boneCount = 0;
        /// In `slotColors`; none unless all of its slots are one draw.
        size_t firstColor = 0;
        size_t colorCount = 0;
    };

    struct Draw {
        const Program* program = nullptr;
        const DrawState* state = nullptr;
        Texture* mainTexture = nullptr;
        Color color;
        Vec3 emission;
        bool twoSided = false;
        /// Draws are issued in rising order of this.
        float order = 0;
        uint32_t instance = 0;
        uint32_t slot = 0;
        GpuMesh::Range indices;
    };

    void AddInstance(Renderer& renderer, Mesh& mesh, const CameraView& view);
    void AddDraws(const VisibleSet::Entry& entry, uint32_t cascades, float distance,
                  const FrameUniforms& frame);
    void JoinSlots(const Renderer& renderer, size_t slots, Draw& first);
    static void AddCaster(std::vector<Draw>& casters, const Draw& draw);
    void Issue(const std::vector<Draw>& draws, const Mat4* casterProjection);
    void SetMaterial(const Draw& draw, bool casting);
    void SetInstance(const Program& program, const Instance& instance);

    GpuAssets& assets;
    Programs& programs;
    Graphics::FrameStatistics& statistics;

    std::vector<Instance> instances;
    std::vector<Mat4> bones;
    std::vector<Color> slotColors;
    std::vector<Draw> opaque;
    std::vector<Draw> blended;
    std::vector<Draw> casters[2];
};

} // namespace Zolvan
