/*
 * Draws flower baskets, banners, bunting, shrubs, meadows and reeds, and registers them with the
 * site through Adorn, each with a decoration setting and a reach. Nothing here adds a collider or
 * claims land. The looks vary by a seed hashed from the position, which the drawing closures
 * capture by value, so a plant keeps its shape however often it is drawn. Detail thins the models
 * out: coarse ones drop blossoms and string and use fewer blades. Parterre builds on the others by
 * laying a lawn and filling it with Shrubs and Meadow.
 */
#include "content/city/parts/Adornments.h"

#include "content/city/parts/Colors.h"
#include "content/kit/Noise.h"
#include "engine/core/Random.h"

#include <array>
#include <cmath>

namespace Zolvan::Adornments {
namespace {

constexpr std::array Blossoms{Color::Hex(0xe2455a), Color::Hex(0xffd24d), Color::Hex(0xf6f0ff),
                              Color::Hex(0xb56ad6), Color::Hex(0xf58fb4), Color::Hex(0x6f8fe8)};
constexpr std::array Cloths{Color::Hex(0x2f8f6b), Color::Hex(0xfaf6ec), Color::Hex(0xc4483f),
                            Color::Hex(0xf2c230), Color::Hex(0x2a8fb0)};

// Rounds down to whole metres, so two things within the same square metre share a seed and look
// alike.
uint32_t SeedAt(Vec3 position)
{
    return Noise::Hash(Math::FloorToInt(position.x), Math::FloorToInt(position.z));
}

/// The i-th of `count` points spread evenly over a disc.
Vec3 OnDisc(int i, int count, float radius)
{
    // Successive points turn by this angle and so never line up in spokes. The square root gives
    // each point an equal share of the area: of 16 points the first lies at 0.18 of the radius and
    // the last at 0.98.
    constexpr float GoldenAngle = 137.5f;
    return Quat::FromYaw(i * GoldenAngle) * Vec3{0, 0, radius * std::sqrt((i + 0.5f) / count)};
}

void DrawBlossom(MeshBuilder& mesh, Vec3 at, float size, Color color)
{
    mesh.Use(Surface::Blossom, color)
        .Lathe(at, {{0, -0.5f * size}, {size, 0}, {0, 0.7f * size}}, 4);
}

/// A mound of leaves, strewn with blossom where that can be seen.
void DrawBush(MeshBuilder& mesh, Vec3 center, Vec3 radii, int blossoms, Color color, Detail detail)
{
    mesh.Use(Surface::Foliage, Color::Grey(0.9f))
        .Ellipsoid(center, radii, detail == Detail::Fine ? 7 : 5);
    for (int i = 0; detail == Detail::Fine && i < blossoms; ++i) {
        // Staying below 1 keeps the square root in the next step defined and the blossoms off the
        // very edge, on the upper half of the mound.
        const Vec3 out = OnDisc(i, blossoms, 0.97f);
        const Vec3 onTop = out.WithY(std::sqrt(1 - out.LengthSquared()));
        // Turns the blossom's upright axis to point outwards from the mound. The factor 0.96 sinks
        // it a little, because the coarse faces of the ellipsoid lie inside the true curve.
        const auto facing = mesh.At(center + onTop * radii * 0.96f,
                                    Quat::LookRotation(onTop) * Quat::Euler(90, 0, 0));
        mesh.Use(Surface::Blossom, color).Lathe({}, {{0.11, 0.02}, {0, 0.06}}, 5);
    }
}

/// A blade or a stalk, which leans away from its foot.
void DrawBlade(MeshBuilder& mesh, Vec3 foot, float yaw, float lean, Vec2 size)
{
    // The foot of the blade starts 5 cm below this pose's origin, so that leaning does not lift it
    // off the ground.
    const auto leaning = mesh.At(foot, Quat::Euler(lean, yaw, 0));
    mesh.Lathe({}, {{size.x, -0.05}, {0, size.y}}, 3);
}

// Lists the triangle in both windings so it shows from either side. Callers may therefore mirror
// its corners freely, as DrawBanners does for its left side.
void DrawTwoSided(MeshBuilder& mesh, Vec3 a, Vec3 b, Vec3 c)
{
    mesh.Triangle(a, b, c).Triangle(c, b, a);
}

void DrawBaskets(MeshBuilder& mesh, Detail detail, Color color)
{
    constexpr float Arm = 0.55f;
    constexpr float Rim = 3.55f;
    mesh.Use(Surface::Matte, Colors::Iron).Box({0, Rim + 0.55f, 0}, {2 * Arm, 0.04, 0.04});
    for (const float x : {-Arm, Arm}) {
        mesh.Use(Surface::Matte, Colors::OldWood)
            .Lathe({x, Rim, 0}, {{0, -0.26}, {0.26, -0.06}, {0.02, 0.1}, {0.01, 0.55}}, 5);
        // Asks for no blossoms, as the ring below places its own: seven at the rim, alternately 14
        // cm higher, in fine detail.
        DrawBush(mesh, {x, Rim + 0.02f, 0}, {0.34, 0.2, 0.34}, 0, color, detail);
        for (int i = 0; i < (detail == Detail::Fine ? 7 : 0); ++i) {
            const Vec3 out = Quat::FromYaw(i * 360.0f / 7) * Vec3{0, 0.14f * (i % 2), 0.29};
            DrawBlossom(mesh, Vec3{x, Rim - 0.02f, 0} + out, 0.12f, color);
        }
    }
}

void DrawBanners(MeshBuilder& mesh, Color color)
{
    // The baskets reach down to 3.55 - 0.26 = 3.29 m, so the banners hang just clear of them, and
    // their tips end at 2.15 m.
    constexpr float Top = 3.15f;
    constexpr float Hem = 2.35f;
    for (const float side : {-1.0f, 1.0f}) {
        const float near = 0.1f * side;
        const float far = 0.48f * side;
        const Vec3 tip{(near + far) / 2, Hem - 0.2f, 0};
        mesh.Use(Surface::Matte, color);
        DrawTwoSided(mesh, {near, Top, 0}, {far, Top, 0}, {far, Hem, 0});
        DrawTwoSided(mesh, {near, Top, 0}, {far, Hem, 0}, {near, Hem, 0});
        DrawTwoSided(mesh.Tint(Colors::Gold), {near, Hem, 0}, {far, Hem, 0}, tip);
    }
    mesh.Tint(Colors::Iron).Box({0, Top, 0}, {1, 0.03, 0.03});
}

void DrawMeadow(MeshBuilder& mesh, Detail detail, uint32_t seed)
{
    constexpr int Plants = 16;
    Random random(seed);
    // Braces evaluate the two picks from left to right, which keeps the colours the same for a
    // given seed.
    const std::array colors{random.Pick(Blossoms), random.Pick(Blossoms)};
    // Fine detail draws 16 plants and coarse detail 6, numbers 0, 3, 6 and so on to 15. An odd
    // step keeps both colours in use, since they alternate by plant number.
    for (int plant = 0; plant < Plants; plant += detail == Detail::Fine ? 1 : 3) {
        const Vec3 foot = OnDisc(plant, Plants, PlantingRadius * random.Range(0.45f, 0.8f));
        const float height = random.Range(0.35f, 0.7f);
        mesh.Use(Surface::Lawn, Color::Hex(0xffffd8));
        for (int blade = 0; blade < 3; ++blade)
            DrawBlade(mesh, foot, 120.0f * blade + 50 * plant, 22, {0.08, height * 0.8f});
        DrawBlade(mesh, foot, 0, 0, {0.03, height + 0.1f});
        DrawBlossom(mesh, foot.WithY(height), 0.13f, colors[plant % 2]);
    }
}

} // namespace

void DressLamp(Site& site, const Spot& lamp)
{
    constexpr Reach Extent{1, 4.2f};
    const uint32_t seed = SeedAt(lamp.position);
    site.Adorn(Decor::Extended, lamp, Extent, [seed](MeshBuilder& mesh, Detail detail) {
        DrawBaskets(mesh, detail, Blossoms[seed % Blossoms.size()]);
    });
    // The index works out as (seed % 3) * 2, so it is 0, 2 or 4 and skips the two pale cloths.
    // Because 3 divides the six blossom colours, a given basket colour always comes with the same
    // banner.
    site.Adorn(Decor::Full, lamp, Extent,
               [seed](MeshBuilder& mesh, Detail) { DrawBanners(mesh, Cloths[seed % 3 * 2]); });
}

void Bunting(Site& site, const Spot& spot, float width, float height)
{
    site.Adorn(Decor::Full, spot, {width / 2, height}, [=](MeshBuilder& mesh, Detail detail) {
        constexpr float Pitch = 0.6f;
        // A width of 6 m gives 10 pennants. Below 0.3 m the count is 0, the loop does not run and
        // knot never divides by it.
        const int count = Math::RoundToInt(width / Pitch);
        // A point on the string, with i running from 0 to count. The parabola is zero at both ends
        // and sags by 0.035 of the width in the middle, 21 cm for 6 m.
        const auto knot = [&](float i) {
            const float across = 2 * i / count - 1;
            return Vec3{across * width / 2, height - 0.035f * width * (1 - across * across), 0};
        };
        for (int i = 0; i < count; ++i) {
            DrawTwoSided(mesh.Use(Surface::Matte, Cloths[i % Cloths.size()]), knot(i + 0.15f),
                         knot(i + 0.85f), knot(i + 0.5f) + Vec3{0, -0.45, 0.08});
            if (detail == Detail::Fine)
                DrawTwoSided(mesh.Tint(Colors::Iron), knot(i), knot(i + 1),
                             knot(i) + Vec3::Up * 0.025f);
        }
    });
}

void Shrubs(Site& site, Vec3 position)
{
    const auto draw = [seed = SeedAt(position)](MeshBuilder& mesh, Detail detail) {
        Random random(seed);
        const auto turned = mesh.At({}, random.Range(0, 360));
        const Color color = random.Pick(Blossoms);
        const int count = random.Int(2, 5);
        for (int i = 0; i < count; ++i) {
            // Each further shrub is 0.14 smaller, so the group falls away from a large one near
            // the middle. None of these draws depend on detail, which keeps both versions in the
            // same layout.
            const float size = random.Range(0.85f, 1.15f) - 0.14f * i;
            DrawBush(mesh, OnDisc(i, count, 1.5f).WithY(0.3f * size), Vec3{1, 0.75, 1} * size, 20,
                     color, detail);
        }
    };
    site.Adorn(Decor::Extended, {position}, {PlantingRadius, 1.5f}, draw);
}

void Meadow(Site& site, Vec3 position)
{
    site.Adorn(Decor::Full, {position}, {PlantingRadius, 1},
               [seed = SeedAt(position)](MeshBuilder& mesh, Detail detail) {
                   DrawMeadow(mesh, detail, seed);
               });
}

void Reeds(Site& site, Vec3 position)
{
    const auto draw = [seed = SeedAt(position)](MeshBuilder& mesh, Detail detail) {
        Random random(seed);
        const int count = detail == Detail::Fine ? 36 : 12;
        for (int i = 0; i < count; ++i) {
            // Starts 0.7 m below the given position, so the tips stand 1.5 to 2.5 m above it.
            const Vec3 foot = OnDisc(i, count, 1.8f).WithY(-0.7f);
            const float height = random.Range(2.2f, 3.2f);
            // Headed stalks stand upright because the brown head is drawn along the vertical
            // through the foot and would miss a leaning blade.
            const bool headed = i % 4 == 0;
            DrawBlade(mesh.Use(Surface::Lawn, Color::Hex(0xfff0b8)), foot, random.Range(0, 360),
                      headed ? 0 : random.Range(3, 14), {0.07, height});
            if (headed)
                mesh.Use(Surface::Matte, Color::Hex(0x5c3d28))
                    .Lathe(foot, {{0, height - 0.6f}, {0.06, height - 0.4f}, {0, height - 0.1f}},
                           3);
        }
    };
    site.Adorn(Decor::Full, {position}, {PlantingRadius, 3}, draw);
}

void Parterre(Site& site, const Rect& area)
{
    constexpr float Kerb = 0.25f;
    const Spot middle = OnGround(area.Center());
    site.Adorn(Decor::Extended, middle, {area.Size().Length() / 2, 0.1f},
               [size = area.Size()](MeshBuilder& mesh, Detail) {
                   // The box is centred on the ground, so its top is at 3 cm. The lawn lies at 4.5
                   // cm, inset by the kerb on all sides, and so covers the paving inside it.
                   mesh.Use(Surface::Matte, Colors::Trim).Box({}, Vec3::FromXZ(size, 0.06f));
                   mesh.Use(Surface::Lawn)
                       .Floor(Outlines::Rectangle(size - Vec2::One * (2 * Kerb)), 0.045f);
               });

    // Whole plantings of 5.2 m that fit: an area of 16 by 11 m gets 3 by 2, spread evenly over it.
    // An area narrower than that gets no plantings, just the lawn.
    const int columns = static_cast<int>(area.width / (2 * PlantingRadius));
    const int rows = static_cast<int>(area.height / (2 * PlantingRadius));
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const Vec2 share{(column + 0.5f) / columns, (row + 0.5f) / rows};
            const Vec3 at = Vec3::FromXZ(area.Min() + area.Size() * share, middle.position.y);
            ((row + column) % 2 == 0 ? Shrubs : Meadow)(site, at);
        }
    }
}

} // namespace Zolvan::Adornments
