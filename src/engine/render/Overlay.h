#pragma once

#include "engine/core/Rect.h"
#include "engine/core/Vec2.h"
#include "engine/render/Color32.h"

#include <memory>
#include <optional>
#include <vector>

namespace Zolvan {

class Texture;

enum class OverlayFill : uint8_t {
    /// The vertex colour alone, so it fits into a batch of any texture.
    Solid,
    Textured,
    /// The texture's first channel is a distance field that rises inwards.
    DistanceField,
};

struct OverlayVertex {
    /// Screen pixels from the bottom left.
    Vec2 position{0, 0};
    Vec2 uv{0, 0};
    Color32 color;
    OverlayFill fill = OverlayFill::Solid;
    /// The distance value, of 255, at which the shape ends. Lower is bolder, for outlines.
    uint8_t edge = 128;
};

/// A run of `OverlayMesh::indices` drawn with one texture.
struct OverlayBatch {
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;
    std::shared_ptr<Texture> texture;
    /// In screen pixels from the bottom left.
    std::optional<Rect> clip;
};

/// Blended triangles of either winding, drawn in order over the finished picture.
struct OverlayMesh {
    std::vector<OverlayVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<OverlayBatch> batches;
};

namespace Overlay {

/// The mesh is kept and drawn every frame; ask for it only when something changed.
OverlayMesh& Edit();
const OverlayMesh& Current();
/// Counts the calls of `Edit`.
uint64_t Revision();

} // namespace Overlay
} // namespace Zolvan
