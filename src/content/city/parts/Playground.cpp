/*
 * Builds a play area round a spot out of sand, a drawn slide and swing, a collider at the slide
 * and a bench.
 */
#include "content/city/parts/Playground.h"

#include "content/city/parts/Colors.h"
#include "content/city/parts/Furniture.h"

namespace Zolvan::Playground {
namespace {

constexpr Vec3 SlideAt{-3, 0, 0};

void Draw(MeshBuilder& mesh, Detail detail)
{
    if (detail != Detail::Fine)
        return;
    {
        // The braces end the slide's placement, so that the swing below is placed from the spot
        // and not from the slide.
        const auto slide = mesh.At(SlideAt);
        mesh.Use(Surface::Matte, Colors::Wood).Box({0, 0.75, 0}, {1.5, 1.5, 1.5});
        for (const Vec2 corner : Outlines::Rectangle({1.4, 1.4}))
            mesh.Cylinder(Vec3::FromXZ(corner, 1.5f), 0.06f, 1.4f, 4);
        mesh.Tint(Color::Hex(0xd9483f)).Cone({0, 2.9, 0}, 1.4f, 0.9f, 4);
        mesh.Tint(Color::Hex(0xf2c230)).Beam({0, 1.5, 0.75}, {0, 0.1, 3.6}, {0.7, 0.1});
    }
    const auto swing = mesh.At({3, 0, 0});
    mesh.Tint(Color::Hex(0x3f86c9)).Rod({-1.5, 2.4, 0}, {1.5, 2.4, 0}, 0.06f, 4);
    for (const Vec2 foot : Outlines::Rectangle({3, 2}))
        mesh.Rod(Vec3::FromXZ(foot), {foot.x, 2.4, 0}, 0.06f, 4);
    for (const float x : {-0.3f, 0.3f})
        mesh.Tint(Colors::Iron).Cylinder({x, 0.5, 0}, 0.015f, 1.9f, 3);
    mesh.Tint(Color::Hex(0xd9483f)).Box({0, 0.5, 0}, {0.7, 0.06, 0.3});
}

} // namespace

void Build(Site& site, const Spot& spot)
{
    site.Pave(Convex::Disc(spot.position.XZ(), Radius, 12), Pavements::Sand);
    site.Draw(spot, {Radius, 4}, Draw);
    // Uses SlideAt as Draw does, so that the collider stays with the slide. Its height of 1.5 is
    // that of the platform, a box of 1.5 centred at 0.75.
    site.Column("Posts", spot(SlideAt), 1, 1.5f);
    Furniture::Bench(site, spot.Moved({0, 0, -6.5}));
}

} // namespace Zolvan::Playground
