#pragma once

#include "engine/core/Quat.h"
#include "engine/render/MeshData.h"

#include <functional>

namespace Zolvan {

BoneWeights Bone(int bone);
/// Keeps the four heaviest bones.
BoneWeights Blend(const BoneWeights& from, const BoneWeights& to, float share);

/// Builds living shapes: smooth surfaces whose colour and bones are functions of the place. One
/// recipe gives every level of detail, since step counts are those of the finest and shrink with
/// it.
class Sculpt {
public:
    /// From a place across and along a surface, each 0..1.
    using Shape = std::function<Vec3(float across, float along)>;

    /// A cross-section of a tube: `radii.x` lies along the tube's `across` axis.
    struct Ring {
        Vec3 center;
        Vec2 radii;
    };

    struct TubeStyle {
        int sides = 10;
        int stepsBetweenRings = 2;
        Vec3 across = Vec3::Right;
        float squareness = 2;
    };

    /// Both hold for every shape until they are changed, and may be empty.
    std::function<BoneWeights(Vec3)> bones;
    std::function<Vec2(Vec3)> mapping; ///< Without it uv is in metres.

    Sculpt(int detailLevel, size_t slots);

    /// 0 is the finest.
    int Level() const { return level; }

    Sculpt& Use(size_t materialSlot, Color color = Color::White);
    Sculpt& Use(size_t materialSlot, std::function<Color(Vec3)> colors);
    Sculpt& Bind(const BoneWeights& weights);

    /// A surface that closes on itself across, and faces outward.
    void Wrap(int around, int along, const Shape& shape);
    /// An open surface that faces roughly that way.
    void Patch(int across, int along, Vec3 facing, const Shape& shape);
    /// Smoothly through the rings. An end is closed by a ring of no radius.
    void Tube(const std::vector<Ring>& rings, const TubeStyle& style);
    void Blob(Vec3 center, Vec3 radii, int sides = 10, Quat rotation = {});

    MeshData Finish() { return std::move(mesh); }

private:
    int Steps(int finest, int fewest) const;
    /// Without `facing` the surface is taken to enclose its own middle.
    void Grid(int columns, int rows, const Shape& shape, const Vec3* facing);
    void SmoothNormals(uint32_t firstVertex, size_t firstIndex);

    MeshData mesh;
    std::function<Color(Vec3)> paint;
    size_t slot = 0;
    int level;
};

} // namespace Zolvan
