/*
 * Builds one dam across the water, chosen by index, with a road on top. The body is a causeway,
 * the road surface is laid on it in short stretches, and the sluice details are added as longer
 * groups along its faces. Finally, roads at both ends join it to the street grid.
 */
#include "content/city/Infill.h"
#include "content/city/land/Terrain.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Landmarks.h"
#include "content/city/places/Places.h"

#include <fmt/format.h>

#include <cmath>

namespace Zolvan {
namespace {

constexpr float HalfWidth = Landmarks::Dam::HalfWidth;
constexpr float RoadWidth = 14;
constexpr float StretchLength = 30;
constexpr int StretchesPerGroup = 3;

/// Buttresses and dark sluice arches along both faces.
void DrawSluices(MeshBuilder& mesh, float length, Detail detail)
{
    for (const float yaw : {90.0f, -90.0f}) {
        const auto turned = mesh.At({}, yaw);
        // Adds to the turn above, so local z points out of the dam's side and x runs along its
        // length.
        const auto face = mesh.At({0, 0, HalfWidth + 0.5f});
        Ornaments::OnBays(mesh, length, 10, [&](float bay, int) {
            // One buttress at the right end of each bay, so neighbours share it.
            mesh.Use(Surface::Stone, Colors::Granite)
                .Block({bay / 2 - 0.6f, -6, -0.6}, {bay / 2 + 0.6f, 1.3, 0.6});
            if (detail == Detail::Distant)
                return;
            const Outline arch = Outlines::RoundArch(5, 3.5f, Sides(detail, 8));
            Ornaments::Archivolt(mesh, arch, {0, -4, 0}, 0.4f, 0.2f);
            mesh.Use(Surface::Matte, Color::Hex(0x22303a)).Plate(arch, {0, -4, 0.03});
        });
    }
}

/// The z of the grid's street at or south of that z.
float StreetBelow(float z)
{
    // Takes off the distance past the last street. With streets every 100 from 0, a z of 130 gives
    // 100, and 200 stays 200. It needs z at or past Terrain::Extent.y, because fmod keeps the sign
    // of a negative value.
    return z - std::fmod(z - Terrain::Extent.y, Infill::BlockSize);
}

} // namespace

void Places::Dam(Site& site, int index)
{
    const Landmarks::Dam& dam = Landmarks::Dams[index];
    const auto at = [&](float z) { return Vec3{dam.x, Terrain::Plain, z}; };
    Works::Causeway(site, {at(dam.south), at(dam.north)}, 2 * HalfWidth, Terrain::Bed,
                    Pavements::Footway, 1);

    const auto strip = [&](float z, float length, float width, const Pavement& pavement) {
        const Outline plan = Convex::Strip({dam.x, z}, {dam.x, z + length}, width);
        // Raised sets the height to the plain, level with the top of the causeway.
        site.Inlay({Convex::Raised(plan, Terrain::Plain)}, pavement);
    };
    // Stretches are a full 30 even at the end, so the surface stops exactly at dam.north when the
    // dam's length is a multiple of 30.
    for (float z = dam.south; z < dam.north; z += StretchLength) {
        strip(z, StretchLength, RoadWidth + 0.6f, Pavements::Kerb);
        strip(z, StretchLength, RoadWidth, Pavements::Asphalt);
        // Four dashes of 3 per stretch. The step of 7.5 divides 30 evenly, so the rhythm carries
        // over into the next stretch.
        for (float dash = z; dash < z + StretchLength; dash += 7.5f)
            strip(dash, 3, 0.14f, {Surface::Matte, Colors::Trim, 0.024f});
        for (const float side : {-1.0f, 1.0f})
            Furniture::Lamp(site, {at(z + 15) + Vec3{side * (HalfWidth - 0.3f), 0, 0}});
    }
    for (float z = dam.south; z < dam.north; z += StretchesPerGroup * StretchLength) {
        // The last group takes what is left: a dam of 200 gets 90, 90 and 20.
        const float length = std::min(StretchesPerGroup * StretchLength, dam.north - z);
        site.Add(
            {fmt::format("DamDetails_{}_{}", dam.id, z),
             {at(z + length / 2)},
             {length / 2 + 14, 2, 6},
             [length](MeshBuilder& mesh, Detail detail) { DrawSluices(mesh, length, detail); }});
    }

    using Line = std::array<Vec2, 2>;
    // Lies beyond dam.north even when the dam ends exactly on a street, so this road never has
    // zero length.
    const float nextStreet = StreetBelow(dam.north) + Infill::BlockSize;
    Works::Road(site, Line{{{dam.x, StreetBelow(dam.south)}, {dam.x, dam.south}}}, RoadWidth, 3.5f);
    Works::Road(site, Line{{{dam.x, dam.north}, {dam.x, nextStreet}}}, RoadWidth, 3.5f);
}

} // namespace Zolvan
