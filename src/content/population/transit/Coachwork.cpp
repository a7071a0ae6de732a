/*
 * Draws the body, cabin and doors of a road vehicle from the measures in a Coachwork. The shell is
 * put together from two sides, two rounded ends and a lofted roof, which meet only because they
 * share the same corner radius and wall thickness. Cabin and door leaves go through
 * MakeLamplitMesh, which moves their solid surfaces to the glowing one and bakes simple shading
 * into the colours. Drawings meant for it therefore set just a tint where they want that surface.
 */
#include "content/population/transit/Coachwork.h"

#include "engine/render/MeshRenderer.h"

namespace Zolvan {
namespace {

constexpr float Wall = 0.06f;
constexpr float Corner = 0.45f;
// A target, not an exact width: each stretch of wall is divided into the whole number of windows
// that comes closest to it.
constexpr float WindowWidth = 1.45f;
constexpr Color Pillar = Color::Hex(0x22252b);
constexpr Color Pane = Color::Hex(0x6f93a8);

} // namespace

void Coachwork::DrawShell(MeshBuilder& mesh) const
{
    DrawSide(mesh, true);
    {
        // Mirrors what is drawn while it lives. The braces end it before the two ends are drawn.
        const auto left = mesh.MirroredInX();
        DrawSide(mesh, doorsOnBothSides);
    }
    for (const float yaw : {0.0f, 180.0f}) {
        const auto end = mesh.At({}, yaw);
        DrawEnd(mesh);
    }

    // The body's outline at one height, drawn in by `inset` on each side. Lofting between such
    // rings closes the roof above the windows.
    const auto ring = [&](float y, float inset) {
        MeshBuilder::Ring points;
        for (const Vec2 corner : Outlines::RoundedRectangle(
                 {2 * (halfWidth - inset), 2 * (halfLength - inset)}, Corner))
            points.push_back(Vec3::FromXZ(corner, y));
        return points;
    };
    mesh.Use(Surface::Glossy, paint).Loft({ring(lintel, 0), ring(roof - 0.16f, 0)});
    mesh.Tint(trim).Loft({ring(roof - 0.16f, 0), ring(roof - 0.05f, 0.07f), ring(roof, 0.3f)});
    // The underbody is 0.35 narrower than the body on each side. On the bus that makes it 0.9 to a
    // side, which clears the wheels, whose inner faces are at about 0.96.
    mesh.Use(Surface::Matte, Pillar)
        .Box({0, (skirt + floor) / 2, 0},
             {2 * halfWidth - 0.7f, floor - skirt - 0.02f, 2 * halfLength - 0.4f});
}

void Coachwork::DrawCabin(MeshBuilder& mesh) const
{
    const Vec2 room{2 * (halfWidth - Wall), 2 * (halfLength - Wall)};
    const Outline plan = Outlines::RoundedRectangle(room, Corner);
    mesh.Tint(Color::Hex(0x70757d)).Prism(plan, floor - 0.05f, floor);
    mesh.Tint(Color::Hex(0xfffaf0)).Prism(plan, lintel - 0.02f, lintel - 0.01f);
    for (const float x : {-0.45f, 0.45f}) {
        mesh.Tint(Color::Hex(0xf2c230))
            .Rod({x, lintel - 0.14f, 1.4f - halfLength}, {x, lintel - 0.14f, halfLength - 1.4f},
                 0.016f, 5);
        // A pole stands 5 cm behind the rear edge of each doorway, on both sides of the cabin.
        for (const float z : doorways)
            mesh.Rod({x * 2, floor, z - leafWidth - 0.05f}, {x * 2, lintel, z - leafWidth - 0.05f},
                     0.018f, 5);
    }

    // A row of lamps in a band down the ceiling.
    mesh.Tint(Color::Hex(0xa9b0b8)).Box({0, lintel - 0.025f, 0}, {0.56, 0.01, room.y - 2 * Corner});
    // For the bus, 10.68 / 1.45 rounds to 7, which gives 6 lamps, centred on the cabin and one
    // window width apart. The shuttle gets 3.
    const int lamps = Math::RoundToInt(room.y / WindowWidth) - 1;
    for (int lamp = 0; lamp < lamps; ++lamp)
        mesh.Tint({1.4f, 1.38f, 1.25f})
            .Box({0, lintel - 0.04f, (lamp - (lamps - 1) / 2.0f) * WindowWidth}, {0.24, 0.02, 0.9});
}

void Coachwork::AddDoors(SceneObject& body, std::optional<Vec3> entry,
                         std::vector<Ref<SceneObject>>& leaves, std::vector<Vec3>& closed) const
{
    // One mesh serves the leaves on both sides, as it is symmetric across its thickness. Its
    // bounds allow for leaves up to 0.8 wide.
    const auto leaf = MakeLamplitMesh(
        "DoorLeaf", {{-0.1, floor - 0.2f, -0.4}, {0.1, lintel, 0.4}},
        [coach = *this](MeshBuilder& mesh) {
            const float half = coach.leafWidth / 2;
            mesh.Use(Surface::Glossy, coach.trim)
                .Block({-0.02, coach.floor - 0.2f, -half}, {0.02, coach.floor + 0.45f, half});
            mesh.Use(Surface::Matte, Pillar)
                .Box({0, coach.lintel - 0.04f, 0}, {0.04, 0.08, 2 * half});
            for (const float z : {0.025f - half, half - 0.025f})
                mesh.Block({-0.024, coach.floor - 0.2f, z - 0.025f},
                           {0.024, coach.lintel, z + 0.025f});
            mesh.Use(Surface::Glass, Pane)
                .Block({-0.005, coach.floor + 0.45f, -half}, {0.005, coach.lintel, half});
        });
    for (int side = doorsOnBothSides ? -1 : 1; side <= 1; side += 2) {
        for (const float z : doorways) {
            // The doorway on the entry's side whose opening contains it. Without an entry no leaf
            // is recorded.
            const bool opens = entry && entry->x * side > 0 && std::abs(entry->z - z) < leafWidth;
            for (const float offset : {-0.5f, 0.5f}) {
                // Two leaves meet at the doorway's centre: for a bus door at 3.8 they hang at
                // 3.485 and 4.115.
                const Vec3 place{side * (halfWidth + 0.02f), 0, z + offset * leafWidth};
                SceneObject& door =
                    Kit::AddMesh(body, "DoorLeaf", leaf, Materials::Palette(), place).Object();
                if (opens) {
                    // The two lists grow together, so a leaf and its closed position have the same
                    // index.
                    leaves.emplace_back(door);
                    closed.push_back(place);
                }
            }
        }
    }
}

void Coachwork::DrawSide(MeshBuilder& mesh, bool withDoors) const
{
    // Pairs of start and end, with the gaps between pairs left open as doorways. The bus's door
    // side has walls from -4.95 to -0.78, 0.48 to 3.17 and 4.43 to 4.95. The doorways must be in
    // ascending order and must not overlap.
    std::vector<float> edges{Corner - halfLength, halfLength - Corner};
    if (withDoors)
        edges.insert(edges.begin() + 1, {doorways[0] - leafWidth, doorways[0] + leafWidth,
                                         doorways[1] - leafWidth, doorways[1] + leafWidth});

    for (size_t edge = 0; edge < edges.size(); edge += 2) {
        const float from = edges[edge];
        const float to = edges[edge + 1];
        mesh.Use(Surface::Glossy, paint)
            .Block({halfWidth - Wall, skirt, from}, {halfWidth, sill - 0.14f, to});
        mesh.Tint(trim).Block({halfWidth - Wall, sill - 0.14f, from}, {halfWidth, sill, to});
        mesh.Use(Surface::Glass, Pane)
            .Block({halfWidth - 0.03f, sill, from}, {halfWidth - 0.02f, lintel, to});
        // At least one, since the short wall at the bus's front, 0.52 long, would round to 0 and
        // the pillars below divide by this number. Its other two walls get 3 and 2.
        const int windows = std::max(1, Math::RoundToInt((to - from) / WindowWidth));
        for (int pillar = 0; pillar <= windows; ++pillar) {
            const float z =
                Math::Lerp(from + 0.05f, to - 0.05f, static_cast<float>(pillar) / windows);
            mesh.Use(Surface::Matte, Pillar)
                .Block({halfWidth - Wall, sill, z - 0.05f}, {halfWidth, lintel, z + 0.05f});
        }
    }
}

void Coachwork::DrawEnd(MeshBuilder& mesh) const
{
    // A wall round the two corners, `grow` outside the body's plan.
    const auto band = [&](float grow, float thickness, float bottom, float top) {
        Outline plan;
        // Four steps go round the right corner from 90 degrees to 0, and four round the left from
        // 0 to -90. The straight front is the edge between steps 3 and 4.
        for (int step = 0; step < 8; ++step) {
            const float side = step < 4 ? 1 : -1;
            const Vec2 outward =
                (Quat::FromYaw(30.0f * ((step < 4 ? 3 : 4) - step)) * Vec3::Forward).XZ();
            const Vec2 pivot{side * (halfWidth - Corner), halfLength - Corner};
            // Each pair goes into the middle of the list. The outer points thus run forwards and
            // the inner ones back, which makes one closed outline.
            plan.insert(plan.begin() + step, {pivot + outward * (Corner + grow),
                                              pivot + outward * (Corner + grow - thickness)});
        }
        mesh.Prism(plan, bottom, top);
    };
    mesh.Use(Surface::Glossy, paint);
    band(0, Wall, skirt, sill - 0.14f);
    mesh.Use(Surface::Matte, Pillar);
    band(0, Wall, sill - 0.14f, sill);
    // The bumper, which stands 4 cm proud of the body.
    band(0.04f, Wall, skirt - 0.02f, skirt + 0.22f);
    mesh.Use(Surface::Glass, Pane);
    // Sunk by 2 cm and 1 cm thick, to line up with the side windows.
    band(-0.02f, 0.01f, sill, lintel);
}

void DrawPassengerSeat(MeshBuilder& mesh, float width, Color cloth)
{
    // The back is at -z, so the sitter faces +z. Only tints are set, which leaves the surface to
    // the caller.
    mesh.Tint(cloth)
        .BevelBox({0, 0.79, 0.1}, {width, 0.12, 0.48}, 0.04f)
        .BevelBox({0, 1.1, -0.19}, {width, 0.62, 0.1}, 0.04f);
    mesh.Tint(Color::Hex(0x4a4e56)).Box({0, 0.55, 0.02}, {width * 0.6f, 0.4, 0.25});
}

std::shared_ptr<Mesh> MakeLamplitMesh(std::string name, const Bounds& bounds, Kit::Drawing drawing)
{
    return Mesh::FromRecipe(std::move(name), bounds, [drawing = std::move(drawing)] {
        MeshBuilder builder;
        // Starts on the glowing surface, so whatever merely changes the tint ends up there.
        drawing(builder.Use(Surface::Glowing));
        MeshData mesh = builder.Finish(SurfaceCount);
        auto& unlit = mesh.submeshes[static_cast<size_t>(Surface::Glowing)];
        // Moved rather than copied, so that no triangle is drawn twice. Glass and the other
        // surfaces keep their own submeshes.
        for (const Surface solid : {Surface::Matte, Surface::Glossy})
            std::ranges::copy(std::exchange(mesh.submeshes[static_cast<size_t>(solid)], {}),
                              std::back_inserter(unlit));
        // Stands in for light on the glowing surface, by the direction a face looks: 1.0 for up,
        // 0.84 for down, 0.87 for sideways along x and 0.8 along z.
        for (size_t vertex = 0; vertex < mesh.colors.size(); ++vertex) {
            const Vec3 normal = mesh.normals[vertex];
            mesh.colors[vertex] = mesh.colors[vertex].ToColor().Shaded(
                0.8f + 0.08f * normal.y + 0.12f * std::abs(normal.y) + 0.07f * std::abs(normal.x));
        }
        return mesh;
    });
}

} // namespace Zolvan
