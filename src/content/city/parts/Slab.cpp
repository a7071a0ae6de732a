/*
 * Draws and builds a block of flats from a few measures. Build hands the site a drawing callback,
 * which holds a copy of the slab, and a plain box as collider. Draw stacks plinth, walls, attic
 * and roof, then hangs balconies and entrances on chosen bays of the long walls. Height ties the
 * drawing, its extent and the collider together, so a change to the stack must be made there too.
 */
#include "content/city/parts/Slab.h"

#include "content/city/parts/Ornaments.h"

namespace Zolvan {
namespace {

using namespace Ornaments;

constexpr float Plinth = 0.9f;
constexpr float Storey = 3;
constexpr float Attic = 1.2f;
constexpr float RoomWidth = 3.2f;
/// Every so many rooms has a balcony.
constexpr int BalconyRhythm = 4;

void DrawBalconies(MeshBuilder& mesh, const Slab& slab, float bay, Detail detail)
{
    const float half = bay / 2 - 0.15f;
    mesh.Use(Surface::Plaster, slab.accent);
    // Starts at 1, as the ground floor has no balcony. Storey 1 has its floor at 0.9 + 3 = 3.9.
    for (int storey = 1; storey < slab.storeys; ++storey) {
        const float floor = Plinth + storey * Storey;
        if (detail == Detail::Fine)
            mesh.Block({-half, floor - 0.15f, 0}, {half, floor + 1, 1.1});
        else
            mesh.Panel({0, floor + 0.42f, 0.4}, {2 * half, 1.15});
    }
}

void DrawEntrance(MeshBuilder& mesh, const Slab& slab, Detail detail)
{
    mesh.Use(Surface::Plaster, slab.accent).Block({-1.5, 0, 0}, {1.5, 3.6, 0.25});
    mesh.Tint(Colors::Concrete).Block({-1.9, 2.7, 0}, {1.9, 2.9, 1.8});
    mesh.Use(Surface::Lantern).Panel({0, 2.45, 0.28}, {0.7, 0.2});
    if (detail != Detail::Fine) {
        mesh.Use(Surface::Matte, Color::Hex(0x46586a)).Panel({0, 1.1, 0.28}, {1.5, 2.2});
        return;
    }
    // Door, middle bar and glass lie at depths of 0.26, 0.27 and 0.28, in front of a surround 0.25
    // deep, so that no two share a plane.
    mesh.Use(Surface::Matte, Colors::Steel).Panel({0, 1.1, 0.26}, {1.5, 2.2});
    for (const float x : {-0.37f, 0.37f})
        Glaze(mesh, Surface::Glazing, {x, 1.2, 0.28}, {0.6, 1.8}, {1, 1}, slab.seed);
    mesh.Use(Surface::Matte, Colors::Iron).Panel({0, 1.1, 0.27}, {0.04, 2.2});
    mesh.Box({0.12, 1.1, 0.33}, {0.04, 0.5, 0.04});
}

} // namespace

float Slab::Height() const
{
    return Plinth + storeys * Storey + Attic;
}

Outline Slab::Plan(const Spot& spot) const
{
    return spot.Plan(-length / 2, length / 2, -depth / 2, depth / 2);
}

void Slab::Draw(MeshBuilder& mesh, Detail detail) const
{
    const float top = Height() - Attic;
    mesh.Use(Surface::Stone, Colors::Granite)
        .Box({0, 0, 0}, {length + 0.2f, 2 * Plinth, depth + 0.2f});
    mesh.Use(Surface::Plaster, accent)
        .Box({0, top + Attic / 2, 0}, {length + 0.4f, Attic, depth + 0.4f});
    mesh.Tint(Colors::RoofGrey).Box({0, Height(), 0}, {length - 0.6f, 0.1, depth - 0.6f});
    OnBays(mesh, length, 24, [&](float, int) {
        mesh.Tint(wall).Box({0, Height() + 1.2f, 0}, {5, 2.4, 4});
    });

    OnWalls(mesh, Outlines::Rectangle({length, depth}), [&](float width, int side) {
        constexpr int Front = 2;
        Glaze(mesh, Surface::PanelWall, {0, (Plinth + top) / 2, 0}, {width, top - Plinth},
              {Math::RoundToInt(width / RoomWidth), storeys}, seed + side, wall);
        if (width < 16)
            return;
        OnBays(mesh, width, RoomWidth, [&](float bay, int room) {
            // Rooms 1, 5 and 9 get balconies and, on the front, rooms 3 and 11 an entrance. Modulo
            // 4 the two remainders differ, so no room gets both.
            if (room % BalconyRhythm == 1)
                DrawBalconies(mesh, *this, bay, detail);
            else if (porches && side == Front && room % (2 * BalconyRhythm) == 3)
                DrawEntrance(mesh, *this, detail);
        });
    });
}

void Slab::Build(Site& site, const Spot& spot) const
{
    // The margin of 2 takes in balconies 1.1 deep and a canopy 1.8 deep, and the 3 on top takes in
    // the roof boxes, 2.4 high.
    site.Draw(spot, {Vec2{length / 2 + 2, depth / 2 + 2}.Length(), Height() + 3},
              [slab = *this](MeshBuilder& mesh, Detail detail) { slab.Draw(mesh, detail); });
    site.Building("HouseCollision", spot, {-length / 2, 0, -depth / 2},
                  {length / 2, Height(), depth / 2});
}

} // namespace Zolvan
