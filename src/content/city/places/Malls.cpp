/*
 * Builds two shopping malls, each from a constant Hall whose dimensions feed both the drawing and
 * the collision. Each Places method fixes a front spot, registers a drawing function there, then
 * adds the solids and the name against the same spot, so they stay aligned. In that spot's local
 * space the facade faces +z and the body runs back along -z. The paving and furniture around it
 * mostly use world coordinates, so moving a front means moving those numbers too.
 */
#include "content/city/land/Terrain.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Hall.h"
#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Parks.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/Landmarks.h"
#include "content/city/places/Places.h"

#include <cmath>

namespace Zolvan {
namespace {

constexpr Hall BigMall{140, 120, 24, Color::Hex(0xe9e4da), Color::Hex(0x1f8a70)};
constexpr Hall TandemHall{110, 70, 16, Color::Hex(0xe6dccb), Color::Hex(0xd1573c)};

/// A ribbon of coloured fins ripples over the glass, on both sides of the name.
void DrawBigMall(MeshBuilder& mesh, Detail detail)
{
    BigMall.Draw(mesh, detail);
    if (detail == Detail::Distant)
        return;
    // Bays twice as wide take twice the phase step, which keeps the ripple about equally long at
    // both detail levels: 0.16 per 1.4 equals 0.32 per 2.8.
    Ornaments::OnBays(mesh, BigMall.width, detail == Detail::Fine ? 1.4f : 2.8f, [&](float, int i) {
        const float wave = std::sin(i * (detail == Detail::Fine ? 0.16f : 0.32f));
        mesh.Use(Surface::FloodlitGlaze, Lerp(Color::Hex(0x1f8a70), Colors::Gold, 0.5f + wave / 2))
            .Box({0, 13 + 3 * wave, 0.7}, {0.5, 5.5, 0.6});
    });
}

void DrawTandem(MeshBuilder& mesh, Detail detail)
{
    TandemHall.Draw(mesh, detail);
    for (const float x : {-32.0f, 32.0f}) {
        const auto drum = mesh.At({x, TandemHall.height, -16});
        Ornaments::OnWalls(mesh, Ornaments::RegularPlan(16, 12), [&](float width, int i) {
            Ornaments::Glaze(mesh, Surface::Glazing, {0, 3.5, 0}, {width, 7}, {2, 2}, i);
        });
        mesh.Use(Surface::Roof, TandemHall.accent)
            .Lathe({}, {{12, 7}, {13.5, 7}, {13.5, 8}, {0, 11}}, 16, Shading::Flat);
    }
}

} // namespace

void Places::ZevudMall(Site& site)
{
    const Spot front{{2607.2, Terrain::Plain, -3290}, -90};
    site.Add({"ZevudMallFacade", front, BigMall.Extent(), DrawBigMall});
    BigMall.Name(site, front, "ZevudMall");
    MeshBuilder shell;
    // Turning just two opposite corners works because the front's yaw is a quarter turn, which
    // keeps the box aligned to the axes.
    shell.Block(front(BigMall.Body().min), front(BigMall.Body().max));
    site.ShellOf("ZevudMallShellCollision", shell.Finish());
    Hall::MakePorchSolid(site, front);
    site.Claim(LandUse::Building,
               front.Plan(-BigMall.width / 2, BigMall.width / 2, -BigMall.depth, 0));

    constexpr float Apron = -13.9f;
    // The apron is 44 wide about x 2588, so its west edge at 2566 meets the footway paved below.
    Works::Causeway(site, {{2588, Apron, -3360}, {2588, Apron, -3220}}, 44, Terrain::Plain - 0.1f,
                    Pavements::Square, 0, "ZevudMallEntranceApron");
    site.Pave(Convex::Span(2505, 2566, -3360, -3220), Pavements::Footway);
    site.Pave(Convex::Span(2509, 2556, -3308, -3262), Pavements::Asphalt);
    for (const float x : {2510.0f, 2530.0f, 2550.0f})
        Works::ParkingBays(site, OnGround({x + 2.5f, -3285}, 90), 16);
    Trees::Row(site, std::array<Vec2, 2>{{{2561, -3356}, {2561, -3224}}}, 22, 0, Tree::Linden);
    for (const float z : {-3350.0f, -3316.0f, -3268.0f, -3232.0f}) {
        Furniture::Lamp(site, {{2570, Apron, z}});
        Furniture::FlowerBed(site, {{2582, Apron, z}}, 3);
        Furniture::Bench(site, {{2594, Apron, z}, -90});
        Furniture::Flagpole(site, {{2603, Apron, z}}, BigMall.accent);
    }
}

void Places::Tandem(Site& site)
{
    const Spot front{Landmarks::TandemFacade, 180};
    // The drums rise 11 above the 16-high hall, to 27, so the extent's height is raised to 28.
    site.Add({"TandemLOD", front, {TandemHall.Extent().radius, 28}, DrawTandem});
    TandemHall.MakeSolid(site, front);
    TandemHall.Name(site, front, "Тандем");
    Parks::Forecourt(site, Rect::Between({-190, 2583}, {-70, front.position.z}));
}

} // namespace Zolvan
