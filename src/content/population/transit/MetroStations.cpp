/*
 * Builds a station in two parts: an underground hall with its platform, and a pavilion on the
 * street. Build hangs the solids on the platform object and the drawn hall under it as a child, so
 * hiding the hall leaves the floor standing; the pavilion hangs on the line and carries its own
 * solids. The hall's drawing functions and AddSolids work in the platform's frame, with the floor
 * at height 0 and a track on either side. They repeat each other's measures, so a moved bench or
 * column has to move in both.
 */
#include "content/population/transit/MetroStations.h"

#include "content/population/transit/Coachwork.h"
#include "engine/core/Text.h"
#include "engine/render/MeshRenderer.h"
#include "game/population/transit/MetroLine.h"
#include "game/population/transit/MetroStation.h"
#include "game/population/transit/MetroTimetable.h"

namespace Zolvan::MetroStations {
namespace {

// Half the platform's width. Four tiles of 2.2 reach 4.4, the yellow strip 4.6 and the edging 5.2;
// the track beds fill the rest up to the walls.
constexpr float PlatformEdge = 5.2f;
constexpr float WallTop = 3.8f;
constexpr float VaultTop = 6.6f;
constexpr float ColumnX = 2.7f;
// Columns stand this far apart, from z -40 to 40. DrawHall and AddSolids step through the same
// nine places.
constexpr float Bay = 10;
constexpr float ExitZ = -45;
constexpr float BoardY = 3.1f;
constexpr Color Marble = Color::Hex(0xf3ead8);
constexpr Color Brass = Color::Hex(0xd9b25a);
constexpr Color MetroGreen = Color::Hex(0x1f9a5a);

/// A slice of the vault, `thickness` deep.
Outline Vault(float thickness)
{
    constexpr int Steps = 12;
    Outline slice;
    for (int step = 0; step <= Steps; ++step) {
        const Vec2 outward{std::cos(Math::Pi * step / Steps), std::sin(Math::Pi * step / Steps)};
        const Vec2 outer = Vec2{0, WallTop} + outward * Vec2{HalfWidth + 0.1f, VaultTop - WallTop};
        // Inserting each pair in the middle walks the outer curve one way and the inner one back,
        // which closes the slice: after step 1 the order is outer 0, outer 1, inner 1, inner 0.
        slice.insert(slice.begin() + step, {outer, outer - outward * thickness});
    }
    return slice;
}

void DrawFloor(MeshBuilder& mesh, Color accent)
{
    constexpr float Tile = 2.5f;
    for (int row = 0; row < 2 * HalfLength / Tile; ++row) {
        const float z = Tile * (row + 0.5f) - HalfLength;
        for (int column = 0; column < 4; ++column) {
            const auto tile = mesh.At({2.2f * (column - 1.5f), 0, z});
            mesh.Tint(Color::Hex((row + column) % 2 == 0 ? 0xb9b0a4 : 0xa39a90))
                .Floor(Outlines::Rectangle({2.2, Tile}), 0);
        }
        // Puts an inlay every 10, midway between columns: row 5 has its middle at -36.25, so its
        // inlay lies at -35.
        if (row % 4 == 1) {
            const auto inlay = mesh.At({0, 0, z + Tile / 2});
            mesh.Tint(accent)
                .Floor(Outlines::Ellipse({1.3, 1.9}, 4), 0.01f)
                .Tint(Marble)
                .Floor(Outlines::Ellipse({0.5, 0.75}, 4), 0.02f);
        }
    }
    for (const float side : {-1.0f, 1.0f}) {
        mesh.Tint(Color::Hex(0xe9c545)).Box({4.5f * side, -0.1, 0}, {0.2, 0.2, 2 * HalfLength});
        mesh.Tint(Color::Hex(0x6f6c6a))
            .Box({4.9f * side, TrackBed / 2, 0}, {0.6, -TrackBed, 2 * HalfLength});
    }
    mesh.Tint(Color::Hex(0x2c2d31))
        .Box({0, TrackBed - 0.1f, 0}, {2 * HalfWidth, 0.2, 2 * HalfLength});
    DrawRails(mesh, 2 * HalfLength);
}

void DrawBay(MeshBuilder& mesh, Color accent)
{
    // A rib: at 0.45 thick against the vault's 0.2, it stands out 0.25 from it.
    mesh.Tint(Lerp(accent, Marble, 0.35f)).Extrude(Vault(0.45f), -0.4f, 0.4f);
    for (const float side : {-1.0f, 1.0f}) {
        const Vec3 foot{ColumnX * side, 0, 0};
        mesh.Tint(Marble).Lathe(foot, {{0.34, 0.5}, {0.3, 4.6}, {0.7, VaultTop - 0.4f}}, 8,
                                Shading::Flat);
        mesh.Tint(accent)
            .Lathe(foot, {{0.42, 0}, {0.42, 0.5}, {0.34, 0.6}}, 8, Shading::Flat)
            .Box({(HalfWidth - 0.1f) * side, 1.6, 0}, {0.3, 4.4, 0.8});
        mesh.Tint(Brass).Lathe(foot, {{0.32, 4.3}, {0.42, 4.45}, {0.32, 4.6}}, 8, Shading::Flat);
    }
    mesh.Rod({0, 4.9, 0}, {0, VaultTop, 0}, 0.03f, 4).Torus({0, 4.9, 0}, 0.6f, 0.04f, 8);
    for (const Vec2 lamp : Outlines::Ellipse({0.6, 0.6}, 5))
        mesh.Tint({1.4f, 1.35f, 1.1f}).Sphere(Vec3::FromXZ(lamp, 5.05f), 0.17f, 5);
}

/// On the platform, before the door that lets riders into the train.
Vec3 BoardingPlace(int train)
{
    // Train 0 stops on the -x side of the platform, train 1 on the +x side.
    const float side = train == 0 ? -1 : 1;
    const MetroPose middleCar{.position = Vec3::Right * (side * MetroTimetable::Lane)};
    // Steps back 0.7 from the door towards the platform's middle, whichever side the train is on.
    return MetroLine::DoorPoint(middleCar, train).Flat() - Vec3::Right * (0.7f * side);
}

void DrawBoardingPlace(MeshBuilder& mesh, Color accent)
{
    mesh.Tint(accent)
        .Floor(Outlines::Rectangle({1.5, 1.9}), 0.01f)
        .Tint(Marble)
        .Floor(Outlines::Rectangle({1.2, 1.6}), 0.02f)
        .Tint(accent)
        .Floor(Outlines::Ellipse({0.5, 0.7}, 4), 0.03f)
        .Box({0, BoardY, 0}, {1.8, 0.5, 0.1});
    mesh.Tint(Brass).Box({0, BoardY - 0.27f, 0}, {1.84, 0.04, 0.14});
    for (const float x : {-0.7f, 0.7f})
        mesh.Rod({x, BoardY, 0}, {x, VaultTop - 0.4f, 0}, 0.02f, 4);
}

void DrawHall(MeshBuilder& mesh, Color accent)
{
    DrawFloor(mesh, accent);
    for (const int train : {0, 1}) {
        const auto place = mesh.At(BoardingPlace(train));
        DrawBoardingPlace(mesh, accent);
    }
    mesh.Tint(Marble).Extrude(Vault(0.2f), -HalfLength, HalfLength);
    for (float z = Bay - HalfLength; z < HalfLength; z += Bay) {
        const auto bay = mesh.At({0, 0, z});
        DrawBay(mesh, accent);
    }
    for (const float side : {-1.0f, 1.0f}) {
        mesh.Tint(Marble).Box({HalfWidth * side, 2.2, 0}, {0.2, 3.2, 2 * HalfLength});
        mesh.Tint(accent.Shaded(0.55f))
            .Box({HalfWidth * side, -0.35, 0}, {0.24, 1.9, 2 * HalfLength});
        mesh.Tint(accent).Box({HalfWidth * side, 3.1, 0}, {0.26, 0.9, 2 * HalfLength});
        // The lower box is as wide as the platform, which leaves the tunnel mouths open on both
        // sides; the upper one spans the hall from 3.7 up and closes the space over them.
        mesh.Tint(Marble)
            .Box({0, 1.3, HalfLength * side}, {2 * PlatformEdge, 5.2, 0.4})
            .Box({0, 5.3, HalfLength * side}, {2 * HalfWidth, 3.2, 0.5});
        mesh.Tint(Color::Hex(0x9a6a40))
            .Box({0, 0.42, 25 * side}, {0.9, 0.08, 3.6})
            .Box({0, 0.7, 25 * side}, {0.08, 0.5, 3.6});
        mesh.Tint(accent.Shaded(0.55f)).Box({0, 0.19, 25 * side}, {0.6, 0.38, 3.2});
    }

    // The way out, and a mosaic at the blind end.
    mesh.Tint(accent).Block({-2.3, 0, -HalfLength}, {2.3, 4.2, ExitZ});
    mesh.Tint(Color::Hex(0x3a3c42)).Plate(Outlines::RoundArch(3.2f, 3.2f), {0, 0, ExitZ + 0.02f});
    // The stairs are flat strips on the dark arch: nine of them, each higher, narrower and paler
    // than the last, from 2.8 wide at the bottom to 1.52 at the top, look like steps going up and
    // away.
    for (int step = 0; step < 9; ++step)
        mesh.Tint(Color::Grey(0.5f + 0.05f * step))
            .Panel({0, 0.12f + 0.26f * step, ExitZ + 0.04f}, {2.8f - 0.16f * step, 0.17});
    // Turned to face into the hall, 0.1 clear of the end wall, whose face is at 49.8. Rings shrink
    // by 0.5 and come forward by 0.02, so the smaller ones stay visible.
    const auto blindEnd = mesh.At({0, 2.6, HalfLength - 0.3f}, 180);
    for (int ring = 0; ring < 4; ++ring)
        mesh.Tint(ring % 2 == 0 ? accent : Brass)
            .Plate(Outlines::Ellipse(Vec2::One * (2.2f - 0.5f * ring), 8, 22.5f * ring),
                   {0, 0, 0.02 * ring});
}

/// The floor is there whether or not the hall is drawn.
void AddSolids(SceneObject& platform)
{
    Kit::AddSolid(platform, "MetroPlatform", {0, -0.5, 0}, {2 * PlatformEdge, 1, 2 * HalfLength});
    Kit::AddSolid(platform, "MetroVault", {0, VaultTop, 0}, {2 * HalfWidth, 0.8, 2 * HalfLength});
    // Spans z -50 to -45 about its middle at -47.5, so nobody walks into the flat stairs.
    Kit::AddSolid(platform, "MetroExit", {0, 2, (ExitZ - HalfLength) / 2},
                  {4.6, 4, HalfLength + ExitZ});
    for (const float side : {-1.0f, 1.0f}) {
        // A wall along the whole edge, with no gap at the boarding places: a train can't be
        // reached by walking.
        Kit::AddSolid(platform, "MetroEdge", {(PlatformEdge + 0.1f) * side, 3, 0},
                      {0.2, 6, 2 * HalfLength});
        Kit::AddSolid(platform, "MetroEnd", {0, 3, HalfLength * side}, {2 * PlatformEdge, 6, 0.4});
        Kit::AddSolid(platform, "MetroBench", {0, 0.45, 25 * side}, {0.9, 0.9, 3.6});
        for (float z = Bay - HalfLength; z < HalfLength; z += Bay)
            Kit::AddSolid(platform, "MetroColumn", {ColumnX * side, 3, z}, {0.7, 6, 0.7});
    }
}

/// Its doors face +z.
void DrawPavilion(MeshBuilder& mesh)
{
    mesh.Use(Surface::Stone, Color::Hex(0x8f8a82)).Block({-5.9, -0.2, -7.4}, {5.9, 0.012, 7.4});
    mesh.Use(Surface::Paving, Color::Hex(0xd6cdbd)).Block({-5.5, -0.2, -7}, {5.5, 0.024, 7});
    mesh.Use(Surface::Stone, Color::Hex(0xd9cfbd)).Block({-3.4, 0, -5.5}, {3.4, 0.7, -0.1});
    // The rectangle serves for its four corners, where the pillars stand, moved back by 2.7 to sit
    // around the walls.
    for (const Vec2 corner : Outlines::Rectangle({6.3, 5}))
        mesh.Box({corner.x, 1.6, corner.y - 2.7f}, {0.7, 3.2, 0.7});
    mesh.Use(Surface::Glossy, Color::Hex(0x4f7f90)).Block({-3.2, 0.7, -5.3}, {3.2, 3.2, -0.2});
    mesh.Use(Surface::Glossy, MetroGreen).Block({-3.7, 3.2, -5.8}, {3.7, 4, 0.5});
    mesh.Use(Surface::Roof, Color::Hex(0x8fa5a0))
        .Extrude({{-3.5, 4}, {3.5, 4}, {2, 4.6}, {0, 4.8}, {-2, 4.6}}, -5.6f, 0.3f);
    for (const float x : {-1.8f, -0.6f, 0.6f, 1.8f}) {
        mesh.Use(Surface::Metal, Color::Hex(0x3a3c42)).Box({x, 1.25, -0.1}, {1.16, 2.5, 0.1});
        mesh.Use(Surface::Lantern, Color::Hex(0xb9d2d6)).Box({x, 1.35, -0.06}, {0.92, 2, 0.06});
    }
    mesh.Use(Surface::Metal, Color::Hex(0x4a4e56)).Cylinder({4.4, 0, 0}, 0.07f, 4.2f, 8);
    // Five points make the four strokes of an M, drawn about the post at x 4.4.
    const std::vector<Vec2> letter{{-0.5, 4.2}, {-0.27, 5.1}, {0, 4.5}, {0.27, 5.1}, {0.5, 4.2}};
    mesh.Use(Surface::Glowing, Color::Hex(0x2fc873)).Box({4.4, 4.2, 0}, {1.2, 0.1, 0.14});
    for (size_t stroke = 0; stroke + 1 < letter.size(); ++stroke)
        mesh.Rod({4.4 + letter[stroke].x, letter[stroke].y, 0},
                 {4.4 + letter[stroke + 1].x, letter[stroke + 1].y, 0}, 0.08f, 6);
}

SceneObject& AddHall(SceneObject& platform, const std::string& title, Color accent)
{
    // Made anew for each hall, as the accent is part of its colours; the pavilion looks the same
    // at each station and shares one mesh.
    const auto mesh = MakeLamplitMesh("MetroHall", Bounds::Around({0, 2.5, 0}, {20, 9, 102}),
                                      [accent](MeshBuilder& hall) { DrawHall(hall, accent); });
    SceneObject& hall = Kit::AddMesh(platform, "MetroHall", mesh).Object();
    hall.Require<MeshRenderer>().castShadows = false;
    for (const float side : {-1.0f, 1.0f}) {
        // Midway between the pilasters on the walls, which stand at the columns' z.
        for (const float z : {-35.0f, -15.0f, 5.0f, 25.0f})
            Kit::AddSign(hall, "StationName", Text::Upper(title),
                         {(HalfWidth - 0.16f) * side, 3.1, z}, -90 * side, 0.6f);
    }
    for (const int train : {0, 1}) {
        // One for each face of the board, which is 0.1 thick: 0.06 from its middle puts the text
        // just outside.
        for (const float side : {-1.0f, 1.0f})
            Kit::AddSign(hall, "BoardingSign", "ПОСАДКА",
                         BoardingPlace(train) + Vec3{0, BoardY, 0.06f * side}, side > 0 ? 0 : 180,
                         0.34f);
    }
    Kit::AddSign(hall, "ExitSign", "ВЫХОД В ГОРОД", {0, 3.68, ExitZ + 0.03f}, 0, 0.45f);
    return hall;
}

SceneObject& AddPavilion(SceneObject& line, const MetroStation& station)
{
    static const auto mesh = Kit::MakeMesh("MetroPavilion", DrawPavilion);
    // Whatever the hall's yaw, the turn by 180 faces the doors down -z, and the shift leaves the
    // entrance point 1.8 in front of them.
    SceneObject& pavilion = Kit::AddMesh(line, "MetroPavilion", mesh, Materials::Palette(),
                                         station.entrance + Vec3::Forward * 1.8f, 180)
                                .Object();
    Kit::AddSolid(pavilion, "PavilionWalls", {0, 2, -2.8}, {6.9, 4, 5.6});
    Kit::AddSolid(pavilion, "PavilionPost", {4.4, 2.1, 0}, {0.14, 4.2, 0.14});
    Kit::AddSign(pavilion, "StationName", "МЕТРО · " + station.title, {0, 3.6, 0.52}, 0, 0.44f);
    return pavilion;
}

} // namespace

void DrawRails(MeshBuilder& mesh, float length)
{
    for (const float lane : {-MetroTimetable::Lane, MetroTimetable::Lane}) {
        for (const float rail : {-0.76f, 0.76f})
            mesh.Tint(Color::Hex(0x8d9299))
                .Box({lane + rail, TrackBed + 0.08f, 0}, {0.08, 0.16, length});
    }
}

// Must run before CloseEnd, which relies on the hall set here. Both drawn parts start hidden; the
// platform object itself is left active with its solids.
void Build(SceneObject& line, MetroStation& station, Color accent)
{
    SceneObject& platform = line.CreateChild("MetroStation", station.center, station.rotation);
    AddSolids(platform);
    station.hall = AddHall(platform, station.title, accent);
    station.street = AddPavilion(line, station);
    station.hall->SetActive(false);
    station.street->SetActive(false);
}

void CloseEnd(const MetroStation& station, float end)
{
    // A child of the hall, so it shows and hides with it. Centred at 50.1, it stands just behind
    // the mouths and covers them from -1.5 to 4.1.
    Kit::AddModel(
        *station.hall, "EndWall",
        [](MeshBuilder& mesh) {
            mesh.Use(Surface::Glowing, Color::Hex(0x2c2d31)).Box({}, {2 * HalfWidth, 5.6, 0.2});
        },
        {0, 1.3, end * (HalfLength + 0.1f)});
}

} // namespace Zolvan::MetroStations
