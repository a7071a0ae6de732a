/*
 * Draws a mosque, outside and inside, and makes it solid. One eight-sided plan of the hall,
 * centred on its own origin, drives the outer walls, the slightly smaller room and the collision
 * boxes, so the doorway lines up in all three. The exterior is one mesh with several levels of
 * detail, built upwards from hall to gables to dome, and the interior is a separate mesh added
 * through a callback. Most parts are drawn in a wall's local frame, with x along the wall, y up
 * and z outwards.
 */
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

#include <cmath>

namespace Zolvan {
namespace {

using namespace Ornaments;

/// The middle of the hall's floor. The mosque is drawn from here, and its door faces south.
constexpr Vec3 Center{0, 1.75, 32};
// Distance of the minarets from the middle on both axes, while the turret spacing below is the
// full distance between turrets.
constexpr float MinaretOffset = 20;
constexpr Vec2 TurretSpacing{18.6, 48.4};
constexpr float HallHeight = 11;
constexpr float DoorHalfWidth = 2;
constexpr float DoorHeight = 4.6f;
// An octagon of this size has sides about 12 wide, which the fixed widths of the gables, arches
// and lattices are fitted to.
constexpr float CrownApothem = 14.5f;

constexpr Color Marble = Color::Hex(0xfdfcf8);
constexpr Color ShadedMarble = Color::Hex(0xdfe4e8);
constexpr Color StainedGlass = Color::Hex(0xb4ecff);

/// Wall 0 holds the door.
const Outline HallPlan{{-9, -24}, {9, -24}, {18, -15}, {18, 15},
                       {9, 24},   {-9, 24}, {-18, 15}, {-18, -15}};

Outline Arch(float width, float height, Detail detail)
{
    return Outlines::PointedArch(width, height, detail == Detail::Fine ? 6 : 3);
}

/// An arch without its upright part.
Outline HeadOf(const Outline& arch)
{
    // Drops the first two points, the feet, and so relies on the outline starting with them.
    return {arch.begin() + 2, arch.end()};
}

MeshBuilder& White(MeshBuilder& mesh)
{
    // The surface stays in force for later shapes until the next change. Several functions depend
    // on this and draw without choosing a surface themselves.
    return mesh.Use(Surface::FloodlitStone, Marble);
}

MeshBuilder& Blue(MeshBuilder& mesh)
{
    return mesh.Use(Surface::FloodlitGlaze, Colors::Turquoise);
}

MeshBuilder& Gilt(MeshBuilder& mesh)
{
    return mesh.Use(Surface::FloodlitGlaze, Colors::Gold);
}

/// One pane, so that all of the mosque's glass is lit together at night.
void DrawGlass(MeshBuilder& mesh, Vec3 foot, float width, float height, Detail detail)
{
    constexpr int LitRoom = 3;
    GlazeArch(mesh, Arch(width, height, detail), foot, {width, height}, LitRoom, StainedGlass);
}

/// Leaded glass: a lattice over the upright part of the arch.
void DrawLattice(MeshBuilder& mesh, Vec3 foot, float width, float height, Detail detail)
{
    DrawGlass(mesh, foot, width, height, detail);
    const auto frame = mesh.At(foot + Vec3{0, 0, 0.04});
    Gilt(mesh);
    OnBays(mesh, width, 1.1f, [&](float bay, int i) {
        // Distance of the bar at the left edge of this bay from the middle of the arch.
        const float x = std::abs(i * bay - width / 2);
        // Each half of the arch is part of a circle whose radius is the full width, centred at the
        // opposite side. With width 5.2 and height 6.6, the curve starts at 2.1 and the formula
        // gives 6.6 in the middle and 2.1 at the edge, so the bars end on the curve.
        const float top =
            height - width * 0.866f + std::sqrt(width * width - Math::Square(x + width / 2));
        // The first bay would put its bar on the frame itself.
        if (i > 0)
            mesh.Panel({-bay / 2, top / 2, 0}, {0.07, top});
    });
    // Crossbars have the full width, so they must stop before the arch narrows visibly. At this
    // limit each side has drawn in by less than one percent of the width.
    for (float y = 1.1f; y < height - width * 0.75f; y += 1.1f)
        mesh.Panel({0, y, 0}, {width, 0.07});
}

void DrawLancet(MeshBuilder& mesh, Vec3 foot, float width, float height, Detail detail)
{
    // The pane is set 0.05 before the wall so that it is not hidden in it. The moulding is left
    // out at lower detail.
    DrawGlass(mesh, foot + Vec3{0, 0, 0.05}, width, height, detail);
    if (detail == Detail::Fine)
        Archivolt(White(mesh), Arch(width, height, detail), foot, 0.16f * width, 0.25f);
}

/// A wall with the doorway cut out of it, in the plane z 0.
void DrawDoorWall(MeshBuilder& mesh, float width, float height)
{
    const float half = width / 2;
    // A single outline runs along the floor, up and over the doorway and back down, so no separate
    // pieces have to meet round the opening. It uses whatever surface the caller has set.
    mesh.Plate({{-half, 0},
                {-DoorHalfWidth, 0},
                {-DoorHalfWidth, DoorHeight},
                {DoorHalfWidth, DoorHeight},
                {DoorHalfWidth, 0},
                {half, 0},
                {half, height},
                {-half, height}});
}

void DrawPortal(MeshBuilder& mesh, Detail detail)
{
    const Outline gable = Arch(9.4f, 15.2f, detail);
    // Only the head is solid, since the upright part would close the doorway. It begins at about
    // 7, above the door's 4.6.
    White(mesh).Extrude(HeadOf(gable), -0.9f, 0.1f);
    Archivolt(mesh, gable, {}, 0.9f, 0.9f);
    // The coloured arches lie inside one another and grow narrower, from 9.4 over 7.6 to 6.7, each
    // standing out by its own depth.
    Archivolt(Blue(mesh), Arch(7.6f, 13.8f, detail), {}, 0.5f, 0.3f);
    Archivolt(Gilt(mesh), Arch(6.7f, 13.1f, detail), {}, 0.16f, 0.36f);
    // The window begins at 5.6, just above the blue lintel that covers 4.6 to 5.4.
    DrawLattice(mesh, {0, 5.6, 0.16}, 5.2f, 6.6f, detail);
    Blue(mesh).Block({-2.9, DoorHeight, 0}, {2.9, 5.4, 0.25});
    for (const float side : {-1.0f, 1.0f}) {
        White(mesh).Block({side * DoorHalfWidth, 0, -1}, {side * 2.7f, DoorHeight, 0.3});
        DrawLancet(mesh, {side * 7.3f, 2.2, 0}, 1.5f, 6, detail);
    }
    Crescent(mesh, {0, 16.2, 0.3}, 2.6f, detail);
}

void DrawHall(MeshBuilder& mesh, Detail detail)
{
    OnWalls(mesh, HallPlan, [&](float width, int wall) {
        White(mesh).Block({-width / 2 - 0.2f, HallHeight - 0.5f, -0.5},
                          {width / 2 + 0.2f, HallHeight + 0.5f, 0.4});
        Blue(mesh).Panel({0, HallHeight - 0.85f, 0.04}, {width, 0.4});
        // Selects white for whichever comes next, the wall with the door or the plain wall panel.
        White(mesh);
        if (wall == 0) {
            DrawDoorWall(mesh, width, HallHeight);
            return DrawPortal(mesh, detail);
        }
        mesh.Panel({0, HallHeight / 2, 0}, {width, HallHeight});
        mesh.Use(Surface::Stone, Color::Hex(0x7f9a94))
            .Block({-width / 2, 0, 0}, {width / 2, 1.1, 0.15});
        OnBays(mesh, width, 4.3f, [&](float bay, int) {
            DrawLancet(mesh, {0, 2.2, 0}, 1.9f, 6.2f, detail);
            // From far away a bay keeps its window but loses the larger arch and the small crest
            // on the eaves.
            if (detail == Detail::Distant)
                return;
            Archivolt(White(mesh), Arch(bay - 0.8f, 8.4f, detail), {0, 1.1, 0}, 0.35f, 0.3f);
            mesh.Plate(Arch(bay * 0.5f, 2, Detail::Coarse), {0, HallHeight, 0.2});
        });
    });

    MeshBuilder::Ring eaves;
    MeshBuilder::Ring top;
    for (const Vec2 corner : HallPlan) {
        eaves.push_back(Vec3::FromXZ(corner, HallHeight));
        // The upper ring is pulled in more along the length than across: the corner (18, 15) goes
        // to (12.6, 8.25), 3 higher. The points must match the lower ring one for one to be
        // joined.
        top.push_back(Vec3::FromXZ(corner * Vec2{0.7, 0.55}, HallHeight + 3));
    }
    Blue(mesh).Loft({eaves, top}, Shading::Flat, false);
}

/// The eight tall gables, each a pointed arch under a turquoise vault, that carry the dome.
void DrawGables(MeshBuilder& mesh, Detail detail)
{
    OnWalls(mesh, RegularPlan(8, CrownApothem), [&](float width, int) {
        // Heights inside this block count from the hall's roof, so a gable of 17 ends at 28.
        const auto raised = mesh.At({0, HallHeight, 0});
        const Outline gable = Arch(width - 1.2f, 17, detail);
        White(mesh).Panel({0, 5, 0}, {width, 10}).Extrude(gable, -0.8f, 0.1f);
        Archivolt(mesh, gable, {0, 0, -0.4}, 0.7f, 1.2f);
        // The vault behind the gable runs inwards to 7 from the axis and so ends inside the dome's
        // drum, whose radius is 8.3. That hides its open end.
        Blue(mesh).Extrude(HeadOf(Arch(width - 1.6f, 16.6f, detail)), -7.5f, -0.8f);
        Archivolt(mesh, Arch(7.9f, 14.9f, detail), {0, 0, 0.1}, 0.55f, 0.12f);
        DrawLattice(mesh, {0, 3.2, 0.16}, 6.6f, 10.6f, detail);
        if (detail == Detail::Distant)
            return;

        // Tracery: two lancets crossing under the point, like the leaves of a tulip.
        White(mesh);
        for (const float x : {-1.65f, 1.65f})
            Archivolt(mesh, Arch(2.9f, 7, detail), {x, 3.2, 0.16}, 0.22f, 0.2f);
        Archivolt(mesh, Arch(6.6f, 10.6f, detail), {0, 3.2, 0.1}, 0.3f, 0.35f);
        {
            // The block ends the tilted frame before the finial is drawn, which has to stand
            // upright.
            const auto rose = mesh.At({0, 11.2, 0.3}, Quat::Euler(90, 0, 0));
            Gilt(mesh).Torus({}, 0.95f, 0.24f, Sides(detail, 12));
        }
        Gilt(mesh).Cone({0, 17.8, 0.2}, 0.22f, 1.5f, 5).Sphere({0, 18.1, 0.2}, 0.32f, 6);
        // One pillar at the right end of each wall gives one per corner. Drawing both ends would
        // double them.
        White(mesh).Lathe({width / 2, 0, 0}, {{0.8, 0}, {0.8, 10.4}, {1.05, 10.8}, {0.7, 11.2}}, 8,
                          Shading::Flat);
        Blue(mesh).Cone({width / 2, 11.2, 0}, 0.7f, 2.6f, 8);
    });
}

void DrawDome(MeshBuilder& mesh, Detail detail)
{
    constexpr int Petals = 16;
    constexpr float Spring = 31.5f;
    // This skirt overlaps the drum, which already starts at 24, so no gap opens between the
    // eight-sided and sixteen-sided shapes.
    Blue(mesh).Lathe({}, {{14, 20.5}, {8.6, 26}}, 8, Shading::Flat);
    White(mesh).Lathe({}, {{8.3, 24}, {8.3, Spring - 0.6f}, {8.9, Spring}, {7, Spring + 0.2f}},
                      Petals, Shading::Flat);
    // A lathe's radius reaches its corners, so the flat sides of the drum lie at 8.3 times cos
    // 11.25 degrees, or 8.14. The value 8.15 sets the windows just outside them.
    OnWalls(mesh, RegularPlan(Petals, 8.15f), [&](float width, int) {
        DrawLancet(mesh, {0, 27.2, 0}, 1.3f, 3.2f, detail);
        // Tilts the petals by 9 degrees about the foot of each, at the level where the dome
        // begins.
        const auto leaning = mesh.At({0, Spring, 0.3}, Quat::Euler(9, 0, 0));
        White(mesh).Extrude(Arch(width, 3.7f, detail), -0.25f, 0.1f);
        Blue(mesh).Plate(Arch(width * 0.52f, 2.3f, detail), {0, 0.4, 0.14});
        if (detail == Detail::Fine)
            Gilt(mesh).Sphere({0, 3.85, -0.05}, 0.2f, 5);
    });

    const Outline profile = Outlines::Smoothed(
        Outline{{7.4, 0}, {7.9, 2.8}, {7.1, 6.2}, {4.8, 9.2}, {1.9, 11.4}, {0.25, 13.2}},
        detail == Detail::Fine ? 3 : 1);
    Blue(mesh).Lathe({0, Spring, 0}, profile, Sides(detail, 48));
    // The ribs reuse the points of the dome's profile, with the radius turned into z, so they
    // follow its surface at either smoothing.
    std::vector<Vec3> rib;
    for (const Vec2 point : profile)
        rib.push_back({0, Spring + point.y, point.x});
    for (int i = 0; detail != Detail::Distant && i < Petals; ++i) {
        // Half a step is added, so the ribs stand at 11.25, 33.75 degrees and so on.
        const auto turned = mesh.At({}, (i + 0.5f) * 360 / Petals);
        mesh.Tint(Color::Hex(0x9fe6ee)).Tube(rib, {0.12f}, 3);
    }
    Crescent(mesh, {0, Spring + 13, 0}, 5, detail);
}

void DrawBalcony(MeshBuilder& mesh, float y, float shaft)
{
    const float out = shaft + 1.05f;
    mesh.Use(Surface::FloodlitStone, ShadedMarble)
        .Lathe({0, y, 0}, {{shaft, -1.9}, {shaft + 0.3f, -1}, {out, -0.1}}, 8, Shading::Flat);
    // The last point, at radius 0, closes the balcony's floor. The blue band below is 0.04 wider
    // than the parapet so that it shows.
    White(mesh).Lathe({0, y, 0}, {{out, -0.1}, {out, 1.1}, {out - 0.2f, 1.1}, {0, 0.2}}, 8,
                      Shading::Flat);
    Blue(mesh).Lathe({0, y, 0}, {{out + 0.04f, 0.3}, {out + 0.04f, 0.7}}, 8, Shading::Flat);
}

/// 58 m from the plaza to the tip of the crescent.
void DrawMinaret(MeshBuilder& mesh, Detail detail)
{
    // The shaft steps inwards at 27 and 37. The balconies sit at those heights and take the radius
    // just below the step, 1.9 and 1.55, so their brackets join the shaft.
    White(mesh).Lathe({},
                      {{3, 0},
                       {3, 11.5},
                       {3.3, 12},
                       {2.05, 14.5},
                       {1.9, 27},
                       {1.65, 27},
                       {1.55, 37},
                       {1.3, 37},
                       {1.3, 42.5},
                       {1.75, 43}},
                      8, Shading::Flat);
    mesh.Use(Surface::Stone, Color::Hex(0x7f9a94))
        .Lathe({}, {{3.2, 0}, {3.2, 1.1}, {3, 1.2}}, 8, Shading::Flat);
    DrawBalcony(mesh, 27, 1.9f);
    DrawBalcony(mesh, 37, 1.55f);
    Blue(mesh).Lathe({}, {{1.75, 43}, {1.25, 44.6}, {0.08, 53.3}}, 8, Shading::Flat);
    Gilt(mesh).Lathe({}, {{1.6, 42.6}, {1.85, 43}, {1.7, 43.3}}, 8, Shading::Flat);
    Crescent(mesh, {0, 53, 0}, 3.25f, detail);
    if (detail == Detail::Distant)
        return;

    // The apothem is measured to the flat of the octagon and has to follow the shaft's radius at
    // that height: 3 times cos 22.5 degrees is 2.77, so 2.78 lies just outside.
    struct Opening {
        float apothem, y, width, height;
    };
    for (const Opening opening :
         {Opening{2.78f, 3.5f, 0.9f, 6}, Opening{1.88f, 16.5f, 0.5f, 6.5f},
          Opening{1.52f, 29.5f, 0.45f, 4}, Opening{1.2f, 39, 0.55f, 2.8f}}) {
        OnWalls(mesh, RegularPlan(8, opening.apothem), [&](float, int) {
            Blue(mesh).Plate(Arch(opening.width, opening.height, Detail::Coarse),
                             {0, opening.y, 0.03});
        });
    }
}

void DrawMosque(MeshBuilder& mesh, Detail detail)
{
    DrawHall(mesh, detail);
    DrawGables(mesh, detail);
    DrawDome(mesh, detail);
    // The rectangle is given by its full size, hence twice the offset. Each frame ends with its
    // pass of the loop, so the next corner is again measured from the middle.
    for (const Vec2 corner : Outlines::Rectangle(Vec2::One * (2 * MinaretOffset))) {
        const auto minaret = mesh.At(Vec3::FromXZ(corner));
        DrawMinaret(mesh, detail);
    }
    for (const Vec2 corner : Outlines::Rectangle(TurretSpacing)) {
        const auto turret = mesh.At(Vec3::FromXZ(corner));
        White(mesh).Lathe({}, {{1.1, 0}, {1.1, 14}, {1.5, 14.6}, {0.9, 15}, {0.9, 17.5}}, 8,
                          Shading::Flat);
        Blue(mesh).Cone({0, 17.5, 0}, 1.15f, 4.6f, 8);
        Crescent(mesh, {0, 21.9, 0}, 1.5f, detail);
    }
}

Outline ColumnRing()
{
    // The corners of this octagon lie 12.45 from the middle, the same radius as the lower edge of
    // the vault. The ceiling's opening, the columns and their collision share it too.
    return RegularPlan(8, 11.5f);
}

void DrawChandelier(MeshBuilder& mesh)
{
    mesh.Use(Surface::Metal, Colors::Gold).Cylinder({0, 8, 0}, 0.06f, 11, 4);
    for (int tier = 0; tier < 3; ++tier) {
        // The tiers shrink going down: radius 3, 2 and 1 at heights 8.6, 7.8 and 7, with 18, 13
        // and 8 lamps.
        const float radius = 3 - tier;
        const float y = 8.6f - tier * 0.8f;
        mesh.Use(Surface::Metal, Colors::Gold).Torus({0, y, 0}, radius, 0.14f);
        for (const Vec2 at : Outlines::Ellipse({radius, radius}, 18 - tier * 5)) {
            mesh.Use(Surface::Glowing, tier == 1 ? StainedGlass : Color::Hex(0xfff2cf))
                .Ellipsoid(Vec3::FromXZ(at, y - 0.25f), {0.14, 0.26, 0.14}, 5);
        }
    }
}

void DrawInterior(MeshBuilder& mesh)
{
    constexpr Color Wall = Color::Hex(0xfff6e2);
    constexpr float Ceiling = HallHeight - 0.6f;
    Outline plan = HallPlan;
    // Brings the straight walls in by 1, from 18 to 17 and from 24 to 23. The gap is the wall's
    // thickness, and the collision boxes use the same 1.
    for (Vec2& corner : plan)
        corner = corner * Vec2{17.0f / 18, 23.0f / 24};

    mesh.Use(Surface::Plaster, Color::Hex(0x2f8ba0)).Floor(plan, 0.012f);
    for (int row = -10; row <= 8; ++row) {
        // Row -10 gets 3 mats on either side of the middle one, and from row -8 on the limit of 5
        // applies.
        const int reach = std::min(row + 13, 5); // Less between the slanted walls by the door.
        for (int column = -reach; column <= reach; ++column) {
            const auto mat = mesh.At({column * 2.2f, 0.02, row * 2.2f}, Quat::Euler(-90, 0, 180));
            mesh.Tint(column == 0 ? Color::Hex(0xc9a75a) : Color::Hex(0x66b5bd))
                .Plate(Arch(1.3f, 1.8f, Detail::Coarse));
        }
    }

    OnWalls(mesh, plan, [&](float width, int wall) {
        constexpr int Qibla = 4;
        // Wall frames face outwards. The half turn makes what follows face the room, and the
        // doorway still fits because it is symmetrical.
        const auto inward = mesh.At({}, 180);
        mesh.Use(Surface::Plaster, Wall);
        if (wall == 0)
            return DrawDoorWall(mesh, width, Ceiling);
        mesh.Panel({0, Ceiling / 2, 0}, {width, Ceiling});
        mesh.Use(Surface::Tiles, Color::Hex(0x58aec0))
            .Panel({0, 0.8, 0.04}, {width, 1.6}, {}, {width * 2, 3.2});
        // Wall 4 lies opposite the door. It gets the niche with three nested arches and returns
        // early, so no windows are cut across it.
        if (wall == Qibla) {
            mesh.Use(Surface::Glowing, Color::Hex(0x1f7f99))
                .Plate(Arch(4.4f, 7.6f, Detail::Fine), {0, 0, 0.08});
            for (int ring = 0; ring < 3; ++ring) {
                mesh.Use(Surface::Glowing, ring == 1 ? Wall : Color::Hex(0xd9a93c));
                Archivolt(mesh, Arch(3.2f + 1.3f * ring, 6.6f + ring, Detail::Fine), {0, 0, 0.08},
                          0.3f, 0.15f + 0.1f * ring);
            }
            return;
        }
        OnBays(mesh, width, 4.3f, [&](float, int bay) {
            const Outline arch = Arch(1.9f, 6.2f, Detail::Fine);
            mesh.Use(Surface::Daylit, bay % 2 ? StainedGlass : Color::Hex(0xffe9b0))
                .Plate(arch, {0, 2.2, 0.05});
            Archivolt(mesh.Use(Surface::Plaster, Color::Hex(0xd9b45c)), arch, {0, 2.2, 0}, 0.2f,
                      0.15f);
        });
    });

    // The flat ceiling runs from the walls to the ring of columns, from where the vault rises.
    std::vector<Facet> ceiling{Convex::Raised(plan, Ceiling)};
    // Leaves a hole in the ceiling that the vault fills.
    Convex::Subtract(ceiling, ColumnRing());
    for (Facet& facet : ceiling) {
        // A raised plan faces upwards, and reversing the order of its points turns it towards the
        // room below.
        std::ranges::reverse(facet);
        mesh.Use(Surface::Glowing, Color::Hex(0xcfc5ae)).Face(facet);
    }
    // The profile runs from the top down, unlike the outer shells, so its faces look into the
    // room. It ends at the ceiling's height to close the seam.
    const Outline vault{{0, 19.5}, {4, 18.6}, {8, 16.4}, {11, 13.4}, {12.45, Ceiling}};
    for (size_t band = 0; band + 1 < vault.size(); ++band) {
        mesh.Use(Surface::Glowing, band % 2 ? Color::Hex(0xe6dcc4) : Color::Hex(0x3d9db5))
            .Lathe({}, {vault[band], vault[band + 1]}, 8, Shading::Flat);
    }
    for (const Vec2 at : ColumnRing())
        Column(mesh.Use(Surface::Plaster, Wall), Vec3::FromXZ(at), 0.5f, Ceiling, Detail::Fine);
    DrawChandelier(mesh);
}

void MakeSolid(Site& site)
{
    const std::string name = "MosqueWallCollision";
    for (size_t i = 0; i < HallPlan.size(); ++i) {
        const Vec2 edge = HallPlan[(i + 1) % HallPlan.size()] - HallPlan[i];
        // The plan is centred on its own origin, so the middle is added to reach world positions.
        // The boxes extend 1 inwards from the outer face.
        const Spot wall{Center + Vec3::FromXZ(HallPlan[i] + edge / 2),
                        Vec3::FromXZ(edge).Yaw() + 90};
        const float half = edge.Length() / 2;
        if (i > 0) {
            site.Building(name, wall, {-half, 0, -1}, {half, HallHeight, 0});
            continue;
        }
        // The door wall takes three boxes: left of the opening, right of it and above it. That
        // leaves a passage 4 wide and 4.6 high.
        site.Building(name, wall, {-half, 0, -1}, {-DoorHalfWidth, HallHeight, 0});
        site.Building(name, wall, {DoorHalfWidth, 0, -1}, {half, HallHeight, 0});
        site.Building(name, wall, {-half, DoorHeight, -1}, {half, HallHeight, 0});
    }

    // A shifted copy, because the roof shell and the land claim take world coordinates.
    Outline roof = HallPlan;
    for (Vec2& corner : roof)
        corner += Center.XZ();
    site.Shell("MosqueRoofCollision", {Convex::Raised(roof, Center.y + HallHeight)});
    site.Claim(LandUse::Building, roof);
    for (const Vec2 at : Outlines::Rectangle(TurretSpacing))
        site.Column(name, Center + Vec3::FromXZ(at), 1.1f, HallHeight, 8);
    // Columns inside the hall are solid as well, slightly thicker than the 0.5 they are drawn
    // with.
    for (const Vec2 at : ColumnRing())
        site.Column(name, Center + Vec3::FromXZ(at), 0.6f, HallHeight, 6);
    for (const Vec2 at : Outlines::Rectangle(Vec2::One * (2 * MinaretOffset)))
        site.Column("ContemporaryMinaretColliders", Center + Vec3::FromXZ(at), 3.1f, 50, 8);
}

void Podium(Site& site)
{
    constexpr Pavement Slabs{Surface::Tiles, Color::Hex(0xe9e4d8), 0};
    Works::Causeway(site, {{0, Center.y, 0}, {0, Center.y, 62}}, 60, 0, Slabs, 0, "MosquePodium");
    // The flight starts 0.06 above zero at z -6 and reaches the podium's height exactly at its
    // edge, z 0.
    Works::Stairs(site, {{0, 0.06, -6}}, 12, Center.y - 0.06f, 6, 11, Color::Hex(0xe9e4d8));
    Works::Causeway(site, {{13, 0.06, -10}, {13, Center.y, 0}}, 4, 0, Slabs, 0.5f, "MosqueRamp");

    constexpr Works::FenceStyle Balustrade{"BalustradeCollision", 1, 3, 0.45f, Marble, Marble};
    // The gaps between the runs are the ways in: -6.3 to 6.3 for the stairs, which span 6 to
    // either side, and 10.5 to 15.5 for the ramp, which covers 11 to 15. The line stays 0.3 inside
    // the podium's edge.
    const std::vector<std::vector<Vec2>> runs{
        {{-6.3, 0.3}, {-29.7, 0.3}, {-29.7, 61.7}, {29.7, 61.7}, {29.7, 0.3}, {15.5, 0.3}},
        {{6.3, 0.3}, {10.5, 0.3}}};
    for (const std::vector<Vec2>& run : runs) {
        for (size_t i = 0; i + 1 < run.size(); ++i) {
            Works::Fence(site, Vec3::FromXZ(run[i], Center.y), Vec3::FromXZ(run[i + 1], Center.y),
                         Balustrade);
        }
    }
}

} // namespace

void Places::KulSharif(Site& site)
{
    Podium(site);
    MakeSolid(site);
    // The height of 56.5 counts from the hall's floor: the crescents end 58 above the plaza, and
    // the floor is 1.75 above it.
    site.Add({"KulSharif", {Center}, {26, 56.5f, 0}, DrawMosque, 3, "Mosque"});
    site.Then([](SceneObject& root) {
        // The bounds are given by hand and must enclose the room, whose vault rises to 19.5. The
        // interior casts no shadows, unlike what a plain call would leave set.
        const Bounds hall{{-18, 0, -24}, {18, 20, 24}};
        Kit::AddMesh(root, "KulSharifInterior", Kit::MakeMesh("PrayerHall", hall, DrawInterior),
                     Materials::Palette(), Center)
            .castShadows = false;
    });
}

} // namespace Zolvan
