/*
 * Computes a room's lighting once and multiplies it into the vertex colours of its mesh, to be
 * shown with unlit copies of the shared materials. A mesh is taken apart triangle by triangle,
 * large lit triangles are halved until they are fine enough to carry a gradient, and the light is
 * worked out at the resulting corners. Submesh numbers stand for surfaces throughout, so mesh,
 * baked mesh and palette must keep the same order.
 */
#include "content/economy/interiors/BakedLight.h"

#include "content/kit/Materials.h"
#include "engine/core/Color.h"

#include <algorithm>
#include <array>

namespace Zolvan {
namespace {

/// How much of a lamp's light also reaches faces that are turned away from it.
constexpr float Scatter = 0.3f;
constexpr float ShadeReach = 0.55f;
constexpr float ShadeDepth = 0.34f;
// As a share of the grain squared: at a grain of 0.7, triangles under about 0.098 in area are not
// divided.
constexpr float SliverShare = 0.2f;

struct Corner {
    Vec3 position;
    Vec3 normal;
    Vec2 uv;
    Color color;
};

using Triangle = std::array<Corner, 3>;

/// Halves the longest edge until none is longer than `grain`. Slivers are left whole: they
/// would multiply without showing any more of the light.
template <class Visit>
void Divide(Triangle corners, float grain, const Visit& visit)
{
    // The length of the side from this corner to the next one round.
    const auto edge = [&](int from) {
        return Distance(corners[from].position, corners[(from + 1) % 3].position);
    };
    const int longest = std::ranges::max({0, 1, 2}, {}, edge);
    const Vec3 origin = corners[0].position;
    const float area =
        Cross(corners[1].position - origin, corners[2].position - origin).Length() / 2;
    // Halving an edge also halves the area, so the sliver test ends the recursion at the latest.
    // With a grain of 0.7, a right triangle with legs of 1 becomes eight triangles, the longest
    // edge falling from 1.41 to 1, 0.71 and 0.5.
    if (edge(longest) <= grain || area < SliverShare * Math::Square(grain)) {
        visit(corners);
        return;
    }

    // Turns the longest edge into a to b without changing the winding; both halves below keep it
    // too, so they face the same way as the whole.
    std::ranges::rotate(corners, corners.begin() + longest);
    const auto& [a, b, c] = corners;
    const Corner middle{Lerp(a.position, b.position, 0.5f), (a.normal + b.normal).Normalized(),
                        Lerp(a.uv, b.uv, 0.5f), Lerp(a.color, b.color, 0.5f)};
    Divide({a, middle, c}, grain, visit);
    Divide({middle, b, c}, grain, visit);
}

// Copies the lit materials in their order, so that a surface's number finds its counterpart here.
MaterialList MakePalette()
{
    MaterialList palette;
    for (const std::shared_ptr<Material>& lit : Materials::Palette()) {
        palette.push_back(
            Material::Create("Indoor" + lit->Name(), Shaders::Unlit, lit->MainColor()));
        palette.back()->SetFloat("_Mode", lit->GetFloat("_Mode"));
        if (lit->MainTexture())
            palette.back()->SetMainTexture(lit->MainTexture());
    }

    // Indoors, a lantern is one of the windows of the town outside.
    const auto of = [&](Surface surface) { return palette[static_cast<size_t>(surface)]; };
    for (const Surface surface : {Surface::Daylit, Surface::Lantern})
        of(surface)->SetColor("_NightTint", Materials::Of(Surface::Daylit)->GetColor("_NightTint"));
    of(Surface::Lantern)->SetColor("_NightGlow", Color::Hex(0xd9a850));
    return palette;
}

// The surfaces left out keep their own colour in Apply and are not divided either.
bool TakesLight(Surface surface)
{
    using enum Surface;
    return surface != Glowing && surface != Daylit && surface != Lantern && surface != Glass;
}

} // namespace

const MaterialList& BakedLight::Palette()
{
    static const MaterialList palette = MakePalette();
    return palette;
}

MeshData BakedLight::Apply(const MeshData& mesh) const
{
    MeshData baked;
    // Empty submeshes are kept, as dropping one would shift the later ones to the wrong material.
    baked.submeshes.resize(mesh.submeshes.size());
    for (size_t slot = 0; slot < mesh.submeshes.size(); ++slot) {
        const auto surface = static_cast<Surface>(slot);
        const bool shaded = TakesLight(surface);
        // Worked into the texture coordinates, because MakePalette does not copy the tiling to the
        // unlit materials.
        const float tiling = Materials::Of(surface)->GetFloat("_Tiling", 1);
        const auto corner = [&](size_t position) {
            const uint32_t i = mesh.submeshes[slot][position];
            return Corner{mesh.positions[i], mesh.normals[i], mesh.uvs[i] * tiling,
                          mesh.colors[i].ToColor()};
        };
        const auto add = [&](const Triangle& triangle) {
            for (const Corner& each : triangle) {
                // The index must be taken before the position is added. Corners are not shared
                // between triangles in the result.
                baked.submeshes[slot].push_back(static_cast<uint32_t>(baked.positions.size()));
                baked.positions.push_back(each.position);
                baked.normals.push_back(each.normal);
                baked.uvs.push_back(each.uv);
                baked.colors.emplace_back(shaded ? each.color * At(each.position, each.normal)
                                                 : each.color);
            }
        };
        for (size_t first = 0; first < mesh.submeshes[slot].size(); first += 3)
            Divide({corner(first), corner(first + 1), corner(first + 2)},
                   shaded ? grain : Math::Infinity, add);
    }
    return baked;
}

Color BakedLight::At(Vec3 point, Vec3 normal) const
{
    // A little direction in the ambient light keeps two walls apart where they meet.
    Color light = ambient * (0.93f + 0.05f * normal.y + 0.06f * std::abs(normal.z));
    // Lamps add up, and nothing blocks them: the occluders only darken the sum afterwards.
    for (const Lamp& lamp : lamps) {
        const Vec3 toLamp = lamp.position - point;
        if (toLamp.LengthSquared() >= Math::Square(lamp.range))
            continue;
        const float facing = std::max(0.0f, Dot(normal, toLamp.Normalized()));
        // Falls smoothly to nothing at the range. At half the range it is 0.25, and a face turned
        // away gets 0.3 of that, or 0.075 of the lamp's colour.
        const float fade = Math::Square(1 - toLamp.Length() / lamp.range);
        light = light + lamp.color * (fade * Math::Lerp(Scatter, 1, facing));
    }

    // Shade narrower than the grain would fall on single vertices and show as blotches, so a
    // coarse room spreads it wider and thinner.
    const float reach = std::max(ShadeReach, grain);
    // Standing off by the full reach keeps a flat face from being shaded by the very box it
    // belongs to. The normal must have unit length for this.
    const Vec3 probe = point + normal * reach;
    float nearestSquared = Math::Square(reach);
    for (const Bounds& occluder : occluders)
        nearestSquared = std::min(nearestSquared, occluder.DistanceSquaredTo(probe));
    // At a grain of 0.7 the deepest shade is about 0.30 instead of 0.34. An occluder at half the
    // reach from the probe gives half of it.
    const float depth = ShadeDepth * std::sqrt(ShadeReach / reach);
    // The sums above also change alpha; setting it to 1 leaves the mesh's own alpha as it was when
    // the colours are multiplied.
    return (light * (1 - depth * (1 - std::sqrt(nearestSquared) / reach))).WithAlpha(1);
}

} // namespace Zolvan
