#pragma once

#include "engine/core/Bounds.h"
#include "engine/core/Color.h"
#include "engine/render/Material.h"
#include "engine/render/MeshData.h"

#include <vector>

namespace Zolvan {

/// The light of a room without windows, painted into its vertices: it is the same at any hour and
/// on any graphics preset, and costs nothing to draw.
struct BakedLight {
    struct Lamp {
        Vec3 position;
        Color color;
        float range;
    };

    Color ambient;
    /// Metres. Larger faces are divided, so that light and shade can vary across them.
    float grain = 0.7f;
    std::vector<Lamp> lamps;
    /// Boxes that shade whatever is close to them.
    std::vector<Bounds> occluders;

    /// For a mesh drawn in the shared palette. It is then shown with `Palette`.
    MeshData Apply(const MeshData& mesh) const;
    static const MaterialList& Palette();

private:
    Color At(Vec3 point, Vec3 normal) const;
};

} // namespace Zolvan
