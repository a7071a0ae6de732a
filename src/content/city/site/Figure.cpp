/*
 * Turns a figure into a mesh and, below the finest level, moves the triangles of detailed surfaces
 * into the slots of plainer ones.
 */
#include "content/city/site/Figure.h"

#include <utility>

namespace Zolvan {
namespace {

using enum Surface;

// No surface on the right also stands on the left, so the order of the pairs does not matter.
constexpr std::pair<Surface, Surface> FromAfar[]{
    {Glossy, Matte},    {Metal, Matte},
    {Plaster, Matte},   {Brick, Matte},
    {Stone, Matte},     {Timber, Matte},
    {Tiles, Matte},     {Roof, Matte},
    {Evergreen, Matte}, {FloodlitBrick, FloodlitStone},
    {Glazing, Window},
};

/// The pictures that are left off darken their surfaces by about this much.
constexpr float PictureShade = 0.94f;

} // namespace

MeshData Realize(const Figure& figure, Detail detail)
{
    MeshBuilder builder;
    figure(builder, detail);
    MeshData mesh = builder.Finish(SurfaceCount);
    if (detail == Detail::Fine)
        return mesh;

    // Shading starts from this copy, so that a vertex shared by several triangles is darkened
    // once, to 0.94, and not again to 0.88.
    const std::vector<Color32> tints = mesh.colors;
    for (const auto& [near, far] : FromAfar) {
        for (const uint32_t corner : std::exchange(mesh.submeshes[static_cast<size_t>(near)], {})) {
            mesh.submeshes[static_cast<size_t>(far)].push_back(corner);
            mesh.colors[corner] = tints[corner].ToColor().Shaded(PictureShade);
        }
    }
    return mesh;
}

} // namespace Zolvan
