/*
 * Models a hall as one block with a hipped roof, dressed walls, a title board and, unless it is a
 * shed, a glazed porch. Build hands the site a drawing function, then adds the colliders, the land
 * claim and the title. BoardOf settles the board once for its three users: the side glass ends
 * below it, Draw puts it up and Name writes on it. The relief depths likewise serve both the mesh
 * and the colliders, so changing one moves what is seen and what is solid together.
 */
#include "content/city/parts/Hall.h"

#include "content/city/parts/Ornaments.h"

namespace Zolvan {
namespace {

using namespace Ornaments;

constexpr float DoorHeight = 3.2f;
constexpr float PorchWidth = 4.4f;
// How far these stand out from the wall.
constexpr float PorchDepth = 0.43f;
constexpr float PilasterDepth = 0.3f;
constexpr float ShutterDepth = 0.13f;

/// The board over the door, in the plane of the front.
Rect BoardOf(const Hall& hall)
{
    // A hall 30 wide and 8 high gets a board of 21 by 1.6 centred at 6.7. Its top at 7.5 stays
    // clear of the roof slab, which starts at 7.7.
    const Vec2 size{std::min(hall.width * 0.7f, 30.0f), std::min(hall.height * 0.2f, 3.6f)};
    return Rect::Around({0, hall.height - size.y / 2 - 0.5f}, size);
}

void DrawShedWall(MeshBuilder& mesh, const Hall& hall, float width, bool front)
{
    OnBays(mesh, width, 4.6f, [&](float bay, int i) {
        if (!front) {
            return Glaze(mesh, Surface::Glazing, {0, hall.height - 1.6f, 0.05}, {bay - 1.2f, 1},
                         {3, 1}, i);
        }
        mesh.Use(Surface::Matte, hall.accent).Block({-1.8, 0, 0}, {1.8, DoorHeight + 0.3f, 0.1});
        for (int slat = 0; slat < 8; ++slat) {
            mesh.Tint(Colors::Steel.Shaded(slat % 2 ? 0.85f : 1))
                .Panel({0, (slat + 0.5f) * DoorHeight / 8, ShutterDepth}, {3.1, DoorHeight / 8});
        }
    });
}

void DrawGlazedWall(MeshBuilder& mesh, const Hall& hall, float width, int side, Detail detail)
{
    // For that same hall the board begins at 5.9, so the glass ends at 5.5, and 5.5 / 3 rounds to
    // 2 rows.
    const float top = BoardOf(hall).y - 0.4f;
    const int rows = std::max(1, Math::RoundToInt(top / 3));
    OnBays(mesh, width - 1, 6, [&](float bay, int i) {
        Glaze(mesh, Surface::Glazing, {0, top / 2 + 0.2f, 0.06}, {bay - 0.9f, top - 0.4f},
              {2, rows}, side * 50 + i);
        // A pilaster covers the left edge of its bay, in the gap between two panes. Bay 0 has
        // none, as its left edge is the end of the row.
        if (detail != Detail::Distant && i > 0) {
            mesh.Use(Surface::Plaster, i % 3 ? Colors::Trim : hall.accent)
                .Box({-bay / 2, top / 2, PilasterDepth / 2}, {0.4, top, PilasterDepth});
        }
    });
}

} // namespace

Reach Hall::Extent() const
{
    return {Vec2{width / 2 + 1, depth + 1}.Length(), height + 3};
}

void Hall::Draw(MeshBuilder& mesh, Detail detail) const
{
    const float half = width / 2;
    mesh.Use(shed ? Surface::Roof : Surface::Tiles, wall)
        .Block({-half, -1, -depth}, {half, height, 0});
    mesh.Use(Surface::Plaster, accent)
        .Block({-half - 0.25f, height - 0.3f, -depth - 0.25f}, {half + 0.25f, height + 0.3f, 0.25});
    mesh.Use(Surface::Roof, Colors::RoofGrey);
    HipRoof(mesh, {0, height + 0.3f, -depth / 2}, {width - 0.6f, depth - 0.6f}, 0.8f, 5);

    // The index is the edge's place in the outline, so Front holds only as long as Convex::Span
    // keeps its corner order.
    OnWalls(mesh, Convex::Span(-half, half, -depth, 0), [&](float length, int side) {
        constexpr int Front = 2;
        if (shed)
            DrawShedWall(mesh, *this, length, side == Front);
        else
            DrawGlazedWall(mesh, *this, length, side, detail);
    });

    const Rect board = BoardOf(*this);
    mesh.Use(Surface::Matte, accent)
        .Box({0, board.Center().y, 0.15}, {board.width, board.height, 0.3});
    if (!shed) {
        mesh.Block({-PorchWidth / 2, 0, 0}, {PorchWidth / 2, DoorHeight, PorchDepth - 0.03f})
            .Block({-3, DoorHeight, 0}, {3, 3.45, 1.4});
        // One seed for both leaves: the same lamp is behind them.
        for (const float x : {-0.85f, 0.85f})
            Glaze(mesh, Surface::Glazing, {x, 1.4, PorchDepth}, {1.7, 2.8}, {1, 1}, 0);
    }
    if (detail != Detail::Fine)
        return;
    OnBays(mesh, width, 16, [&](float, int i) {
        mesh.Use(Surface::Matte, Colors::Steel)
            .Box({0, height + 1.5f, -depth * (i % 2 ? 0.4f : 0.6f)}, {3, 1.2, 2});
    });
}

void Hall::Build(Site& site, const Spot& spot, const std::string& title) const
{
    // The lambda owns a copy, so it doesn't need this Hall to outlive the call.
    site.Draw(spot, Extent(),
              [hall = *this](MeshBuilder& mesh, Detail detail) { hall.Draw(mesh, detail); });
    MakeSolid(site, spot);
    if (!title.empty())
        Name(site, spot, title);
}

void Hall::MakeSolid(Site& site, const Spot& spot) const
{
    site.Solid("HallCollision", spot, Body().Center(), Body().Size());
    site.Claim(LandUse::Building, spot.Plan(-width / 2, width / 2, -depth, 0));
    if (!shed)
        MakePorchSolid(site, spot);
}

// The porch stands 0.43 out, past the 0.3 where Body ends, and so needs a collider of its own.
void Hall::MakePorchSolid(Site& site, const Spot& spot)
{
    site.Solid(DoorCollider, spot, {0, DoorHeight / 2, PorchDepth / 2},
               {PorchWidth, DoorHeight, PorchDepth});
}

Bounds Hall::Body() const
{
    const float relief = shed ? ShutterDepth : PilasterDepth;
    return {{-width / 2 - relief, 0, -depth - relief}, {width / 2 + relief, height, relief}};
}

void Hall::Name(Site& site, const Spot& spot, const std::string& title) const
{
    const Rect board = BoardOf(*this);
    // The board's face is at 0.3; the letters float 0.04 before it so that the two don't share a
    // plane.
    site.Sign(spot.Moved({0, board.Center().y, 0.34}), title,
              Site::EmToFit(title, board.width, board.height), Colors::Trim);
}

} // namespace Zolvan
