/*
 * Builds street furniture from simple solids and places it on a site. A placing function typically
 * registers a drawing closure with a reach, then adds a plain collider, and for larger pieces
 * claims the ground around it as open. The visible model and the collider are separate, so their
 * sizes must be changed together. Coarse detail may leave out small parts or a whole model while
 * the collider stays. Fountain goes one step further and creates a scene object for its jets
 * through Then.
 */
#include "content/city/parts/Furniture.h"

#include "content/city/parts/Adornments.h"
#include "content/city/parts/Colors.h"
#include "content/kit/Kit.h"
#include "engine/core/Random.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/world/props/SeasonalFountain.h"

#include <array>
#include <cmath>

namespace Zolvan::Furniture {
namespace {

/// The lighting puts its light 2.25 m above the middle of a lamp's collider: in the lantern.
constexpr float LampHeight = 4.8f;

void ClaimAround(Site& site, const Spot& spot, float radius)
{
    site.Claim(LandUse::Open, Convex::Disc(spot.position.XZ(), radius, 6));
}

void DrawChair(MeshBuilder& mesh)
{
    mesh.Use(Surface::Timber, Colors::Wood).Box({0, 0.45, 0}, {0.44, 0.04, 0.44});
    // The back is still timber: Use at the end of the chain takes effect from the legs onwards.
    // The rear legs are 0.86 m tall and double as posts for the back.
    mesh.Box({0, 0.76, -0.21}, {0.44, 0.24, 0.03}).Use(Surface::Matte, Colors::Iron);
    for (const float x : {-0.2f, 0.2f})
        mesh.Box({x, 0.43, -0.2}, {0.03, 0.86, 0.03}).Box({x, 0.22, 0.2}, {0.03, 0.44, 0.03});
}

void DrawJets(MeshBuilder& mesh, float radius)
{
    constexpr int Jets = 10;
    mesh.Use(Surface::Glass, Color::Hex(0xeaf8ff));
    // A sheet of water from the bowl's rim to the basin. Its radius of 1.2 at 1.75 m fits the bowl
    // drawn in Fountain, which reaches 1.2 at 1.7 m, so the two profiles must change together.
    mesh.Lathe({}, {{1.45, 0.4}, {1.4, 1.3}, {1.2, 1.75}}, 16);
    mesh.Use(Surface::FloodlitGlaze, Color::Hex(0xd6f1ff));
    mesh.Lathe({}, {{0.12, 1.9}, {0.06, 3.4}, {0.3, 3.5}, {0, 3.8}}, 8);
    for (int jet = 0; jet < Jets; ++jet) {
        const auto turned = mesh.At({}, jet * 360.0f / Jets);
        // With a radius of 5 a jet rises at 4.4, peaks near 3.3 and lands at 2.2 from the middle.
        // Both ends lie at 0.4, just under the water surface at 0.42.
        const float out = radius - 0.6f;
        mesh.Tube(
            Outlines::Smoothed(
                std::vector<Vec3>{{0, 0.4, out}, {0, 1.7, out * 0.75f}, {0, 0.4, out * 0.5f}}, 4),
            {0.04f}, 4);
    }
}

} // namespace

void DrawLamp(MeshBuilder& mesh, Detail detail)
{
    mesh.Use(Surface::Matte, Colors::Iron);
    if (detail == Detail::Fine) {
        // Begins 20 cm below ground, so the foot leaves no gap where the ground is uneven.
        mesh.Lathe({}, {{0.2, -0.2}, {0.17, 0.5}, {0.08, 0.9}, {0.05, 4.2}, {0.16, 4.38}}, 6);
        mesh.Lathe({}, {{0.36, 4.9}, {0.07, 5.14}, {0, 5.4}}, 6, Shading::Flat);
    } else {
        // A three-sided stick is enough from afar. It ends at 4.4 m, just inside the lantern,
        // which starts at 4.38 and is drawn at either detail.
        mesh.Lathe({}, {{0.12, 0}, {0.06, 4.4}}, 3);
    }
    mesh.Use(Surface::Lantern, Color::Hex(0xfff4d8))
        .Lathe({}, {{0.15, 4.38}, {0.29, 4.9}, {0, 4.92}}, Sides(detail, 6), Shading::Flat);
}

void DrawBench(MeshBuilder& mesh)
{
    mesh.Use(Surface::Matte, Colors::Wood);
    for (const float z : {-0.1f, 0.14f})
        mesh.Box({0, 0.45, z}, {1.9, 0.05, 0.21});
    // The boards lean back as they rise: z is -0.24 at the lower one and -0.27 at the upper.
    for (const float y : {0.62f, 0.82f})
        mesh.Box({0, y, -0.14f - y * 0.16f}, {1.9, 0.15, 0.04});
    mesh.Tint(Colors::Iron);
    for (const float x : {-0.8f, 0.8f})
        mesh.Box({x, 0.2, 0}, {0.06, 0.46, 0.46}).Box({x, 0.62, -0.3}, {0.06, 0.5, 0.06});
}

void DrawFlowers(MeshBuilder& mesh, float radius, int seed)
{
    constexpr std::array Blossoms{Color::Hex(0xe2455a), Color::Hex(0xffd24d), Color::Hex(0xf6f0ff),
                                  Color::Hex(0xb56ad6), Color::Hex(0xff8f4d)};
    Random random(seed);
    // Grows with the area, with 16 added so that small beds do not look bare: a radius of 1 gives
    // 40 flowers.
    const int count = static_cast<int>(radius * radius * 24) + 16;
    mesh.Use(Surface::Blossom, Color::Hex(0x52802f))
        .Lathe({}, {{radius + 0.15f, -0.04}, {radius, 0.16}, {0, 0.3}}, 12);
    for (int i = 0; i < count; ++i) {
        const float share = std::sqrt((i + 0.5f) / count);
        const auto turned = mesh.At({}, i * 137.5f);
        // Colours change in rings about 0.77 m wide, and the seed picks the first. It must not be
        // negative, or the conversion to size_t would wrap; FlowerBed passes an absolute value.
        const size_t band = static_cast<size_t>(seed) + static_cast<size_t>(radius * share * 1.3f);
        // The height falls from 0.3 in the middle to 0.16 at the edge, following the mound drawn
        // above.
        mesh.Tint(Blossoms[band % Blossoms.size()].Shaded(random.Range(0.8f, 1)))
            .Lathe({0, 0.3f - 0.14f * share + random.Range(0, 0.05f), radius * share},
                   {{0.12, -0.02}, {0, 0.05}}, 5);
    }
}

void Lamp(Site& site, const Spot& spot)
{
    site.Draw(spot, {0.5f, 5.5f}, DrawLamp);
    // The collider's middle is at 2.4 m, so the light ends up at 4.65 m, between the lantern's
    // 4.38 and 4.92. Changing the collider's height or offset moves the light as well.
    site.Solid("LampCollision", spot, {0, LampHeight / 2, 0}, {0.24, LampHeight, 0.24});
    if (Adornments::Centre.Contains(spot.position.XZ()))
        Adornments::DressLamp(site, spot);
}

void Lamps(Site& site, std::span<const Vec2> path, float spacing, float offset)
{
    for (const Spot& spot : SpotsAlong(path, spacing, offset))
        Lamp(site, spot);
}

void Bench(Site& site, const Spot& spot)
{
    site.Draw(spot, {2, 1}, [](MeshBuilder& mesh, Detail detail) {
        // The whole bench, bin included, vanishes at coarse detail.
        if (detail != Detail::Fine)
            return;
        DrawBench(mesh);
        mesh.Tint(Color::Hex(0x47604f))
            .Lathe({1.4, 0, 0}, {{0.17, 0}, {0.24, 0.7}, {0.19, 0.7}, {0, 0.3}}, 7);
    });
    // Off centre by 0.3 so that one box covers the bench, which ends at x = -0.95, and the bin
    // beside it at x = 1.4.
    site.Solid("BenchCollision", spot, {0.3, 0.4, -0.03}, {2.6, 0.8, 0.55});
    ClaimAround(site, spot, 2);
}

void Benches(Site& site, std::span<const Vec2> path, float spacing, float offset)
{
    // The quarter turn takes its sign from the offset, so benches on opposite sides of a path face
    // opposite ways. An offset of zero counts as the left side.
    for (const Spot& spot : SpotsAlong(path, spacing, offset))
        Bench(site, spot.Moved({}, offset > 0 ? -90 : 90));
}

void CafeTable(Site& site, const Spot& spot, Color parasol)
{
    site.Draw(spot, {1.6f, 3}, [parasol](MeshBuilder& mesh, Detail detail) {
        mesh.Use(Surface::Matte, parasol)
            .Lathe({}, {{0, 2.5}, {1.45, 2.25}, {1.45, 2.38}, {0, 2.9}}, 8, Shading::Flat);
        mesh.Tint(Colors::Iron).Cylinder({}, 0.03f, 2.6f, 4);
        if (detail != Detail::Fine)
            return;
        mesh.Cone({}, 0.28f, 0.1f, 8).Tint(Colors::Trim).Cylinder({0, 0.76, 0}, 0.48f, 0.04f);
        for (const float side : {-1.0f, 1.0f}) {
            // Chairs are drawn with their front towards +z, so these turns make both face the
            // table.
            const auto seat = mesh.At({side * 0.85f, 0, 0}, side * -90);
            DrawChair(mesh);
        }
    });
    // Covers the table alone; the chairs begin about 0.63 m from the middle, outside it.
    site.Solid("CafeTableCollision", spot, {0, 0.42, 0}, {0.9, 0.84, 0.9});
}

void FlowerBed(Site& site, const Spot& spot, float radius)
{
    // Derived from the position, so a bed keeps its flowers between builds while neighbours can
    // differ.
    const int seed = std::abs(static_cast<int>(spot.position.x + spot.position.z));
    site.Draw(spot, {radius, 1}, [radius, seed](MeshBuilder& mesh, Detail detail) {
        const float inner = radius - 0.3f;
        mesh.Use(Surface::Matte, Colors::Concrete)
            .Lathe({}, {{radius, -0.1}, {radius, 0.36}, {inner, 0.36}, {inner, 0.2}}, 20);
        mesh.Use(Surface::Lawn, Color::Grey(0.8f)).Lathe({}, {{inner, 0.26}, {0, 0.3}}, 20);
        const auto soil = mesh.At({0, 0.28, 0});
        // The flowers get a radius of the bed's less 0.7 m, so the bed has to be larger than that.
        // A bed of radius 2 passes 1.3 and gets 56 flowers.
        if (detail == Detail::Fine)
            DrawFlowers(mesh, inner - 0.4f, seed);
    });
    site.Column("StoneBasins", spot.position, radius, 0.36f, 12);
    ClaimAround(site, spot, radius + 1);
}

void Fountain(Site& site, const Spot& spot, float radius)
{
    site.Draw(spot, {radius, 2.5f}, [radius](MeshBuilder& mesh, Detail detail) {
        const int sides = Sides(detail, 24);
        const float inner = radius - 0.45f;
        mesh.Use(Surface::FloodlitStone, Color::Hex(0xd8d0c4))
            .Lathe({}, {{radius, -0.1}, {radius, 0.6}, {inner, 0.6}, {inner, 0.2}}, sides)
            .Lathe({}, {{0.7, 0.2}, {0.3, 0.9}, {0.35, 1.3}, {1.2, 1.7}, {0.2, 1.65}, {0.12, 2.1}},
                   sides);
        mesh.Use(Surface::Glossy, Color::Hex(0x4aa3bd))
            .Lathe({}, {{inner, 0.42}, {0, 0.42}}, sides);
    });
    site.Column("StoneBasins", spot.position, radius, 0.6f, 12);
    ClaimAround(site, spot, radius + 1);
    // The jets need an object of their own, since SeasonalFountain refers to their renderer. It
    // keeps a plain pointer, so the renderer must live as long as the component. The closure
    // copies spot and radius, and so does not depend on this call's arguments.
    site.Then([spot, radius](SceneObject& root) {
        SceneObject& fountain = root.CreateChild("Fountain", spot.position);
        MeshRenderer& jets = Kit::AddModel(fountain, "Jets",
                                           [radius](MeshBuilder& mesh) { DrawJets(mesh, radius); });
        jets.castShadows = false;
        fountain.Add<SeasonalFountain>().jets = &jets;
    });
}

void Statue(Site& site, const Spot& spot)
{
    site.Draw(spot, {2, 7}, [](MeshBuilder& mesh, Detail detail) {
        const int sides = Sides(detail, 10);
        // Block takes two opposite corners, where Box takes a centre and a size. The three tiers
        // stack up to 3 m, which is where the figure's feet are placed.
        mesh.Use(Surface::Stone, Colors::Granite).Block({-1.5, 0, -1.5}, {1.5, 0.5, 1.5});
        mesh.Block({-0.9, 0.5, -0.9}, {0.9, 2.8, 0.9}).Block({-1.05, 2.8, -1.05}, {1.05, 3, 1.05});
        mesh.Use(Surface::FloodlitGlaze, Colors::Bronze);
        mesh.Lathe({0, 3, 0}, {{0.6, 0}, {0.42, 1.5}, {0.52, 2.3}, {0.14, 2.7}}, sides);
        mesh.Sphere({0, 5.95, 0}, 0.28f, sides);
        mesh.Capsule({-0.52, 5.3, 0}, {-0.6, 4.3, 0.15}, 0.17f, 0.12f, sides);
        mesh.Capsule({0.52, 5.3, 0}, {0.8, 5.1, 1}, 0.17f, 0.12f, sides);
    });
    // A single box as wide as the lowest step and as high as the plinth; the figure above it has
    // no collider.
    site.Solid("StatueCollision", spot, {0, 1.5, 0}, {3, 3, 3});
    ClaimAround(site, spot, 4);
}

void Flagpole(Site& site, const Spot& spot, Color flag)
{
    site.Draw(spot, {3, 10}, [flag](MeshBuilder& mesh, Detail) {
        mesh.Use(Surface::Matte, Colors::Trim).Cone({}, 0.09f, 9.5f, 6, 0.04f).Tint(flag);
        std::vector<MeshBuilder::Ring> cloth(2);
        for (int fold = 0; fold <= 6; ++fold) {
            // The wave is zero at fold 0, so the cloth starts at the pole, and the hem drops 5 cm
            // per fold to 0.3 m over a length of 2.4 m.
            const Vec3 hem{fold * 0.4f, 7.9f - fold * 0.05f, 0.15f * std::sin(fold * 1.4f)};
            cloth[0].push_back(hem);
            cloth[1].push_back(hem + Vec3{0, 1.4, 0});
        }
        // Swapping the two rows turns the second sheet round, so the flag shows from both sides.
        mesh.Sheet(cloth).Sheet({cloth[1], cloth[0]});
    });
    site.Column("Posts", spot.position, 0.12f, 3);
}

void Bollard(Site& site, const Spot& spot)
{
    constexpr float Height = 0.95f;
    constexpr float Width = 0.2f;
    site.Draw(spot, {0.5f, 1}, [](MeshBuilder& mesh, Detail detail) {
        mesh.Use(Surface::Matte, Colors::Iron)
            .Lathe({},
                   {{0.16, 0}, {0.16, 0.12}, {0.1, 0.2}, {0.09, 0.74}, {0.13, 0.8}, {0, Height}},
                   Sides(detail, 8));
    });
    // An edge, and not a face, meets whoever walks straight at it.
    site.Solid("BollardCollision", {spot.position, spot.yaw + 45}, {0, Height / 2, 0},
               {Width, Height, Width});
}

void Signboard(Site& site, const Spot& spot, const std::string& text, float width, float height,
               Color board, const std::string& name)
{
    // `height` is the middle of the board: a board 3 m wide is 0.5 m tall, and its posts end 0.35
    // m above that middle.
    const float tall = width / 6;
    site.Draw(spot, {width / 2 + 0.2f, height + tall}, [=](MeshBuilder& mesh, Detail) {
        mesh.Use(Surface::Matte, board).Box({0, height, 0}, {width, tall, 0.12});
        for (const float x : {-width / 2, width / 2})
            mesh.Tint(Colors::Iron).Cylinder({x, 0, 0}, 0.09f, height + tall / 2 + 0.1f, 6);
    });
    for (const float x : {-width / 2, width / 2})
        site.Column("Posts", spot({x, 0, 0}), 0.12f, height);
    const float emSize = Site::EmToFit(text, width, tall);
    // The board is 0.12 thick, so lettering at 0.08 stands 2 cm clear of its face. The back is
    // turned by 180 degrees to read correctly, and just the front one is given the name.
    site.Sign(spot.Moved({0, height, 0.08}), text, emSize, Colors::Trim, name);
    site.Sign(spot.Moved({0, height, -0.08}, 180), text, emSize, Colors::Trim);
}

} // namespace Zolvan::Furniture
