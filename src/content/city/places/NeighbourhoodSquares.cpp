/*
 * Builds the squares and small venues of several neighbourhoods from shared helpers. A Places
 * method lays the ground, picks a middle or front spot, and hands a drawing function to
 * Centrepiece, which defers the single mesh until the scene root is available. Collision is
 * registered separately, from the same layout functions or dimensions that the drawing uses.
 * StallSpots and StandRow exist for this reason: changing them moves both the visible shape and
 * its solids.
 */
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Hall.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Parks.h"
#include "content/city/parts/Trees.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"
#include "content/sound/StreetTune.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/SceneObject.h"
#include "game/world/sound/StreetMusicVolume.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

using namespace Ornaments;

constexpr float SquareSize = 96;

/// Gives a square its centrepiece, which is a single mesh.
void Centrepiece(Site& site, const char* key, const Spot& spot, Kit::Drawing drawing)
{
    // The callback runs later, so it copies the spot and the drawing. The key is copied only as a
    // pointer and must outlive the call, as string literals do.
    site.Then([=](SceneObject& root) {
        Kit::AddModel(root, fmt::format("Growth_{}Detail", key), drawing, spot.position, spot.yaw);
    });
}

void Music(Site& site, Vec3 position)
{
    site.Then([position](SceneObject& root) {
        SceneObject& speaker = root.CreateChild("StreetMusic", position);
        auto& source = speaker.Add<AudioSource>();
        source.clip = StreetTune();
        source.loop = source.playWhenEnabled = source.spatial = true;
        source.minDistance = 6;
        source.maxDistance = 45;
        // The volume component keeps a pointer to the audio source on the same object.
        speaker.Add<StreetMusicVolume>().source = &source;
    });
}

/// Paves the square about a point and returns its middle, facing the visitor from the south.
Spot Square(Site& site, Vec2 middle)
{
    const Rect area = Rect::Around(middle, {SquareSize, SquareSize});
    Parks::Forecourt(site, area);
    site.Inlay(Convex::Disc(middle, 22, 32), Pavements::Clinker);
    const std::array<Vec2, 2> axis{middle - Vec2{0, 38}, middle + Vec2{0, 38}};
    // Trees stand 45 and benches 41 from the axis, inside the square's half width of 48 and well
    // clear of the paved disc of radius 22.
    for (const float side : {-1.0f, 1.0f}) {
        Trees::Row(site, axis, 11, side * 45, Tree::Linden);
        Furniture::Benches(site, axis, 19, side * 41);
    }
    return OnGround(middle, 180);
}

std::vector<Spot> StallSpots()
{
    std::vector<Spot> spots;
    // Five rows of two give ten stalls. The yaw turns each one towards the aisle at x 0, and the
    // order decides the awning colours.
    for (float z = -14; z <= 14; z += 7) {
        for (const float side : {-1.0f, 1.0f})
            spots.push_back({{side * 9, 0, z}, side * -90});
    }
    return spots;
}

void DrawStalls(MeshBuilder& mesh)
{
    constexpr std::array Awnings{Color::Hex(0xc4483f), Color::Hex(0x3f8068), Color::Hex(0xe0a83f),
                                 Color::Hex(0x3f6fa8)};
    int stall = 0;
    for (const Spot& spot : StallSpots()) {
        const auto frame = mesh.At(spot.position, spot.yaw);
        mesh.Use(Surface::Timber, Colors::Wood).Block({-2, 0, -1}, {2, 0.95, 1});
        for (const Vec2 corner : Outlines::Rectangle({3.9, 1.9}))
            mesh.Cylinder(Vec3::FromXZ(corner), 0.06f, 2.5f, 4);
        OnBays(mesh, 4.6f, 0.5f, [&](float stripe, int i) {
            mesh.Use(Surface::Matte, i % 2 ? Colors::Trim : Awnings[stall % Awnings.size()])
                .ExtrudeAcross({{-1.5, 2.4}, {1.5, 2.4}, {0, 3.2}}, -stripe / 2, stripe / 2);
        });
        OnBays(mesh, 3.6f, 0.9f, [&](float, int i) {
            // The remainder by 3 uses just the first three awning colours for the goods, shifting
            // by one from stall to stall.
            mesh.Tint(Awnings[(stall + i) % 3]).Ellipsoid({0, 0.98, 0.4}, {0.38, 0.22, 0.4}, 7);
        });
        ++stall;
    }
}

/// Columns in a ring under a dome.
void Rotunda(Site& site, const char* key, const Spot& spot, float radius, Color dome)
{
    // One ring places both the solid columns and the drawn ones, and the deferred drawing takes
    // its own copy.
    const Outline ring = RegularPlan(8, radius);
    for (const Vec2 at : ring)
        site.Column("RotundaColumns", spot(Vec3::FromXZ(at)), 0.4f, 5);
    Centrepiece(site, key, spot, [=](MeshBuilder& mesh) {
        mesh.Use(Surface::FloodlitStone, Colors::Trim);
        for (const Vec2 at : ring)
            Column(mesh, Vec3::FromXZ(at), 0.35f, 5, Detail::Fine);
        const float eaves = radius * 1.2f;
        mesh.Lathe({}, {{0, 5}, {eaves, 5}, {eaves + 0.2f, 5.9}, {radius, 5.9}}, 24);
        // The dome scales with the ring: at radius 6 it rises 4.5 from the 5.9-high eaves slab,
        // peaking at 10.4.
        const Outline cap{{radius, 0}, {radius * 0.72f, radius * 0.5f}, {0, radius * 0.75f}};
        mesh.Use(Surface::FloodlitGlaze, dome).Lathe({0, 5.9, 0}, Outlines::Smoothed(cap, 4), 24);
    });
}

constexpr int StandRows = 6;

Bounds StandRow(int row)
{
    // Every row shares the back edge at z -44, while its front retreats by 1.2 and its top climbs
    // by 0.4. Row 0 is 0.4 high with its front at -36; row 5 is 2.4 high with its front at -42.
    return {{-24, 0, -44}, {24, 0.4f * (row + 1), -36 - row * 1.2f}};
}

void DrawStands(MeshBuilder& mesh)
{
    for (int row = 0; row < StandRows; ++row) {
        const Bounds step = StandRow(row);
        // Just the top 0.4 of each row is drawn, whereas the collision boxes reach the ground.
        mesh.Use(Surface::Plaster, Colors::Concrete)
            .Block(step.min.WithY(step.max.y - 0.4f), step.max);
        OnBays(mesh, 47, 1.2f, [&](float, int seat) {
            // Integer division groups the seats into blocks of eight before the colour alternates.
            mesh.Use(Surface::Glossy, seat / 8 % 2 ? Color::Hex(0x3f86c9) : Color::Hex(0xf2c230))
                .Box({0, step.max.y + 0.08f, step.max.z - 0.35f}, {0.8, 0.16, 0.5});
        });
    }
    mesh.Use(Surface::Roof, Color::Hex(0x3f86c9)).Beam({0, 6, -44}, {0, 7.4, -36}, {50, 0.2});
    OnBays(mesh, 56, 9, [&](float, int) {
        mesh.Use(Surface::Matte, Colors::Steel).Cylinder({0, 0, -43.6}, 0.18f, 6, 6);
    });
}

} // namespace

void Places::MarketSquare(Site& site)
{
    const Spot middle = Square(site, {410, 2700});
    Centrepiece(site, "tandem", middle, DrawStalls);
    // Moving the middle spot by the stall's position and yaw repeats the placement used in the
    // mesh. The box covers the counter and leaves out the awning.
    for (const Spot& stall : StallSpots())
        site.Building("StallCollision", middle.Moved(stall.position, stall.yaw), {-2, 0, -1},
                      {2, 1, 1});
    Furniture::Signboard(site, middle.Moved({0, 0, 22}), "ЯРМАРКА", 8, 4.2f, Color::Hex(0x9c3238));
    Music(site, middle.position);
}

void Places::ParkHouse(Site& site)
{
    // Static storage lets the captureless drawing function below use the hall, even after this
    // method has returned.
    static constexpr Hall Mall{72, 60, 14, Color::Hex(0xe3e6dc), Color::Hex(0x5a9a48)};
    const Spot front = OnGround({3050, 2612.2}, 180);
    Parks::Forecourt(site, Rect::Between({2992, 2584}, {3090, front.position.z}));
    Centrepiece(site, "parkhouse", front, [](MeshBuilder& mesh) { Mall.Draw(mesh, Detail::Fine); });
    Mall.MakeSolid(site, front);
    Mall.Name(site, front, "ТЦ «Роща»");
    Music(site, front({0, 3, 2}));
}

void Places::StudentSquare(Site& site)
{
    const Spot middle = Square(site, {1410, -490});
    Rotunda(site, "kfu", middle, 6, Colors::Turquoise);
    for (const float x : {-28.0f, 28.0f})
        Furniture::Fountain(site, middle.Moved({x, 0, 0}), 4);
    Music(site, middle.position);
}

void Places::StudentGarden(Site& site)
{
    constexpr Vec2 Middle{1410, 10};
    site.Claim(LandUse::Park, Convex::Of(Rect::Around(Middle, {SquareSize, SquareSize})));
    // The rondel's radius of 16 puts its rim at z -6 and 26, where the two paths end.
    Parks::Rondel(site, Middle, 16);
    Parks::Alley(site, std::array<Vec2, 2>{{{1410, -42}, {1410, -6}}}, 8, 10);
    Parks::Alley(site, std::array<Vec2, 2>{{{1410, 26}, {1410, 62}}}, 8, 10);
    Rotunda(site, "kai", OnGround(Middle), 4, Colors::RoofGreen);
}

void Places::StudentStadium(Site& site)
{
    const Spot middle = OnGround({-1460, 2760}, 180);
    const auto oval = [&](float grown) {
        // Growing the size by twice the margin and the corner radius by the margin itself keeps
        // the lane edges parallel.
        Outline plan =
            Outlines::RoundedRectangle(Vec2{70, 44} + Vec2::One * (2 * grown), 20 + grown, 8);
        for (Vec2& corner : plan)
            corner += middle.position.XZ();
        return plan;
    };
    Parks::Forecourt(site, Rect::Around(middle.position.XZ(), {SquareSize, SquareSize}));
    // Each lane is laid over the line outside it.
    Pavement track = Pavements::CycleLane.At(0.002f);
    // Four lanes run inwards at 6, 4.5, 3 and 1.5. Each is 0.003 higher than the one before, and
    // its line sits halfway between them, so just the 0.08 rim shows. The lawn must come last
    // because it uses the final lift to lie on top.
    for (float grown = 6; grown > 0; grown -= 1.5f) {
        track = track.Lifted(0.003f);
        site.Inlay(oval(grown + 0.08f), {Surface::Matte, Colors::Trim, track.lift - 0.0015f});
        site.Inlay(oval(grown), track);
    }
    site.Inlay(oval(0), {Surface::Lawn, Color::Grey(1), track.lift + 0.003f});
    Centrepiece(site, "kgeu", middle, DrawStands);
    for (int row = 0; row < StandRows; ++row)
        site.Building("StandCollision", middle, StandRow(row).min, StandRow(row).max);
}

} // namespace Zolvan
