/*
 * Claims and furnishes the pads on which vehicles wait. BuildParkingSites works in two stages: it
 * claims the ground and lays the drives at once, then hands AddSites to the site, to be run later
 * with a scene root. AddSites places one set of shared meshes, made by the Draw functions, in the
 * frame of each pad, so a change to a mesh shows at every site.
 */
#include "content/city/ParkingSites.h"

#include "content/city/parts/Ornaments.h"
#include "content/city/parts/Works.h"
#include "content/kit/Kit.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

namespace Zolvan {
namespace {

// The id also names the pad's scene object. The drives are given separately in world coordinates,
// so a pad that moves needs its drive moved too: the one at x 94 facing west ends at 94 - 18 = 76,
// where its drive starts.
constexpr ParkingSite Sites[]{
    {"city-fleet-Tank300", "Парковка · TANK 300", {{32, 0, -330}, 270}},
    {"city-fleet-RidaDevuzu", "Парковка · Rida", {{38, 0, -440}, 90}},
    {"city-fleet-VolnaTouring", "Парковка · Volna", {{94, 0, -440}, 270}},
    {"growth-0", "Парковка · Дворец", {{470, -14, 345}, 90}},
    {"growth-1", "Парковка · Площадь", {{1130, -14, -1170}, 90}},
    {"growth-2", "Парковка · Мост", {{2370, -14, 560}, 270}},
    {"growth-3", "Парковка · Чаша", {{300, -14, 1620}, 90}},
    {"city-fleet-Sedan1", "Парковка · Юг", {{16, 0, -404}, 180}},
    {"city-fleet-Sedan2", "Парковка · Квартал", {{-30, 0, -448}, 90}},
    {"city-fleet-Sedan3", "Парковка · Южная улица", {{-72, 0, -452}, 180}},
    {"city-fleet-Motorcycle1", "Парковка · Изолятор", {{6716, -14, -1028}, 270}},
    {"city-fleet-Motorcycle2", "Парковка · ZevudMall", {{2540, -14, -3250}, 270}},
};

/// To the nearest road, from the pads that do not touch one.
const std::vector<std::vector<Vec2>> Drives{
    {{76, -440}, {63.5, -440}},
    {{-72, -470}, {-72, -476.5}},
    {{1112, -1151}, {1143, -1151}, {1143, -1162}},
    {{1148, -1175}, {1225, -1175}},
    {{2356, 552}, {2356, 450}},
    {{318, 1620}, {350, 1620}},
    {{6698, -1028}, {6694, -1028}},
    {{2522, -3250}, {2475, -3250}},
};

/// In the site's frame, x and z.
constexpr Rect Pad = Rect::Between({-9, -6}, {8, 18});
/// Metres ahead of the pad that stay open, as the way out to the street.
constexpr float WayOut = 14;

void DrawPad(MeshBuilder& mesh)
{
    mesh.Use(Surface::Asphalt, Pavements::Asphalt.tint)
        .Floor(Convex::Of(Pad), Pavements::Asphalt.lift);
    mesh.Use(Surface::Matte, Colors::Trim);
    // Six lines from -7.5 to 7.5 mark five bays of 3 m, and the vehicle at the origin stands in
    // the middle one. The lines must lie higher than the asphalt to be seen.
    for (float x = -7.5f; x < Pad.Max().x; x += 3)
        mesh.Floor(Convex::Span(x - 0.06f, x + 0.06f, -3, 3), 0.024f);
}

void DrawSign(MeshBuilder& mesh)
{
    mesh.Use(Surface::Matte, Colors::Steel).Cylinder({}, 0.04f, 3, 6);
    mesh.Tint(Color::Hex(0x2563b8)).Box({0, 2.7, 0.05}, {0.7, 0.7, 0.04}).Tint(Color::Grey(1));
    // Four strokes make up a letter P. The stem is on the +x side because that is the left for
    // someone facing the sign. They lie at 0.08, just ahead of the plate's front at 0.05 + 0.02 =
    // 0.07.
    for (const Rect stroke : {Rect{0.09f, 2.46f, 0.08f, 0.48f}, Rect{-0.16f, 2.86f, 0.26f, 0.08f},
                              Rect{-0.16f, 2.65f, 0.26f, 0.08f}, Rect{-0.19f, 2.69f, 0.08f, 0.21f}})
        mesh.Panel({stroke.Center().x, stroke.Center().y, 0.08}, stroke.Size());
}

void DrawMeter(MeshBuilder& mesh)
{
    mesh.Use(Surface::Matte, Color::Hex(0x2f6b57)).BevelBox({0, 0.75, 0}, {0.45, 1.5, 0.3}, 0.05f);
    // The screen sits 0.01 m ahead of the body's front at 0.15, which would otherwise hide it.
    mesh.Tint(Color::Hex(0xbfe3ea)).Panel({0, 1.2, 0.16}, {0.28, 0.2});
}

void DrawKerb(MeshBuilder& mesh)
{
    // Five bays of 3 m, to match the lines of DrawPad.
    Ornaments::OnBays(mesh, 15, 3, [&](float, int) {
        mesh.Use(Surface::Matte, Color::Hex(0xe8c23a))
            .BevelBox({0, 0.05, 0}, {1.8, 0.12, 0.18}, 0.03f);
    });
}

void AddSites(SceneObject& root)
{
    static const auto pad = Kit::MakeMesh("ParkingPad", DrawPad);
    static const auto sign = Kit::MakeMesh("ParkingSign", DrawSign);
    static const auto meter = Kit::MakeMesh("ParkingMeter", DrawMeter);
    static const auto kerb = Kit::MakeMesh("ParkingKerb", DrawKerb);
    static const auto floor = Kit::MakeCollision(MeshBuilder().Floor(Convex::Of(Pad), 0).Finish());

    SceneObject& all = root.CreateChild("DistrictParking407");
    for (const ParkingSite& site : Sites) {
        SceneObject& object =
            all.CreateChild(site.id, site.spot.position, Quat::FromYaw(site.spot.yaw));
        SceneObject& approach = Kit::AddSolid(object, "ParkingApproach", floor).Object();
        MeshRenderer::AddTo(approach, pad, Materials::Palette()).castShadows = false;

        // Pad.y is the pad's rear edge along z, so the furniture stands at -6 + 0.4 = -5.6. The
        // kerb, 2 m farther forward at -3.6, ends up just behind the bay lines, which begin at -3.
        SceneObject& furniture = object.CreateChild("ParkingFurniture", {0, 0, Pad.y + 0.4f});
        Kit::AddMesh(furniture, "Sign", sign, Materials::Palette(), {-8.4, 0, 0});
        Kit::AddMesh(furniture, "Meter", meter, Materials::Palette(), {-7.7, 0, 0});
        Kit::AddMesh(furniture, "Kerb", kerb, Materials::Palette(), {0, 0, 2});
    }
}

} // namespace

std::span<const ParkingSite> ParkingSites()
{
    return Sites;
}

void BuildParkingSites(Site& site)
{
    for (const ParkingSite& parking : Sites) {
        site.Claim(LandUse::Paved, parking.spot.Plan(Pad.x, Pad.Max().x, Pad.y, Pad.Max().y));
        // Reaches from 10 m behind the vehicle to 18 + 14 = 32 m ahead. Infill keeps houses and
        // trees off open ground but lets streets cross it, whereas the paved pad itself stops a
        // street.
        site.Claim(LandUse::Open, parking.spot.Plan(-17, 17, -10, Pad.Max().y + WayOut));
    }
    for (const std::vector<Vec2>& drive : Drives)
        Works::Walkway(site, drive, 6, Pavements::Asphalt);
    site.Then(AddSites);
}

} // namespace Zolvan
