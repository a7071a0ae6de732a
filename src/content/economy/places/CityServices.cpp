/*
 * Places the cash machines, the zoo stands and the venue interiors, taking positions and titles
 * from the economy catalogs. The Draw functions only fill a mesh round a local origin, with the
 * front towards +z; the Add functions put that mesh into the scene and lay colliders and signs
 * over it in the same local coordinates. The two sets of numbers are tied by hand, so a part moved
 * in a drawing needs its collider and sign moved as well.
 */
#include "content/economy/places/CityServices.h"

#include "content/economy/Catalogs.h"
#include "content/economy/interiors/MallRooms.h"
#include "content/economy/interiors/VenueRooms.h"
#include "content/kit/Kit.h"
#include "engine/render/MeshRenderer.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr Color BankGreen = Color::Hex(0x1f7a5c);
constexpr Color Wood = Color::Hex(0xa9794a);

void DrawCashMachine(MeshBuilder& mesh)
{
    mesh.Use(Surface::Metal, Color::Grey(0.75f)).BevelBox({0, 0.95, 0}, {0.9, 1.9, 0.6}, 0.04f);
    mesh.Use(Surface::Glossy, BankGreen).Box({0, 0.45, 0.3}, {0.76, 0.7, 0.02});
    mesh.Tint(Color::Grey(0.12f))
        .Box({0, 1.42, 0.3}, {0.72, 0.56, 0.03})
        .Box({0, 0.9, 0.31}, {0.4, 0.04, 0.03});
    mesh.Use(Surface::Glowing, Color::Hex(0x8fe3c4)).Panel({0, 1.43, 0.32}, {0.58, 0.42});
    const auto keypad = mesh.At({0, 1.04, 0.38}, Quat::Euler(20, 0, 0));
    mesh.Use(Surface::Metal, Color::Grey(0.55f))
        .Box({}, {0.76, 0.05, 0.24})
        .Tint(Color::Grey(0.95f));
    // Four columns by three rows, centred on the pad: key 0 lands at x -0.09, z -0.06 and key 11
    // at x 0.09, z 0.06.
    for (int key = 0; key < 12; ++key)
        mesh.Box({0.06 * (key % 4 - 1.5), 0.03, 0.06 * (key / 4 - 1)}, {0.045, 0.015, 0.045});
}

/// A paved step and a lit canopy round the machine.
void DrawCashPoint(MeshBuilder& mesh)
{
    DrawCashMachine(mesh);
    mesh.Use(Surface::Paving, Color::Hex(0xc9c2b4)).Block({-1.7, -0.1, -0.7}, {1.7, 0.035, 2.2});
    // The wall's front, at z -0.3, meets the back of the machine, which is 0.6 deep about the
    // origin.
    mesh.Use(Surface::Stone, Color::Hex(0xe6dfcf)).Block({-1.25, 0, -0.5}, {1.25, 2.6, -0.3});
    mesh.Use(Surface::Glossy, BankGreen).BevelBox({0, 2.85, 0.1}, {2.7, 0.56, 1.4}, 0.05f);
    mesh.Use(Surface::Lantern, Color::Grey(1)).Box({0, 2.56, 0.3}, {2, 0.04, 0.6});
    for (const float x : {-0.85f, 0.85f}) {
        // Each layer stands 0.01 in front of the one behind, from the wall at -0.3 to -0.29 and
        // -0.28, so that flat faces do not flicker through one another.
        mesh.Use(Surface::Glowing, Color::Hex(0x2f9f7a)).Panel({x, 1.45, -0.29}, {0.56, 1.1});
        mesh.Tint(Color::Hex(0xf0d27a))
            .Plate(Outlines::Ellipse({0.17, 0.17}, 14), {x, 1.68, -0.28});
        mesh.Tint(Color::Grey(0.92f))
            .Panel({x, 1.3, -0.28}, {0.4, 0.05})
            .Panel({x, 1.17, -0.28}, {0.3, 0.05});
    }
}

void DrawFeedStand(MeshBuilder& mesh)
{
    mesh.Use(Surface::Timber, Wood)
        .Box({0, 0.45, 0}, {1.6, 0.9, 0.6})
        .Box({0, 1.95, -0.25}, {1.9, 0.5, 0.06});
    mesh.Box({-0.75, 1.15, -0.3}, {0.09, 2.3, 0.09}).Box({0.75, 1.15, -0.3}, {0.09, 2.3, 0.09});
    mesh.Use(Surface::Roof, Color::Hex(0x4f7f45))
        .Beam({0, 2.45, -0.5}, {0, 2.25, 0.35}, {2.1, 0.05});
    mesh.Use(Surface::Lantern, Color::Grey(1)).Sphere({0, 1.63, -0.25}, 0.09f, 8);
    mesh.Use(Surface::Metal, Color::Grey(0.7f)).Cone({-0.4, 0.9, 0}, 0.14f, 0.26f, 10, 0.19f);
    mesh.Use(Surface::Matte, Color::Hex(0xd9bd5c))
        .BevelBox({0.35, 1.05, 0}, {0.6, 0.3, 0.4}, 0.05f);
}

void AddFeedStand(SceneObject& chunk, const std::string& title, Vec3 position, float yaw)
{
    SceneObject& stand = Kit::AddModel(chunk, "ZooStand", DrawFeedStand, position, yaw).Object();
    Kit::AddSolid(stand, "ZooStandCollision", {0, 0.45, 0}, {1.6, 0.9, 0.6});
    Kit::AddSign(stand, "ZooStandSign", title, {0, 1.95, -0.21}, 0, 0.2f);
}

} // namespace

void AddCashMachines(SceneObject& map)
{
    // Built on the first call and shared by every machine after that.
    static const auto mesh = Kit::MakeMesh("CashMachine", DrawCashPoint);
    for (const LivingPlace& bank : CityLivingPlaces()->banks) {
        // The half turn points the machine's front back at the bank's point, which leaves 0.9
        // between them.
        const Vec3 position = bank.point + Vec3::Forward * 1.2f;
        SceneObject& machine =
            Kit::AddMesh(map, "CashMachine", mesh, Materials::Palette(), position, 180).Object();
        Kit::AddSolid(machine, "CashMachineCollision", {0, 0.95, 0}, {0.9, 1.9, 0.6});
        Kit::AddSolid(machine, "CashMachineWall", {0, 1.3, -0.4}, {2.5, 2.6, 0.2});
        // The canopy runs from z -0.6 to 0.8, so both signs float 0.01 off its faces, the second
        // turned to be read from behind.
        Kit::AddSign(machine, "CashMachineSign", "БАНК", {0, 2.85, 0.81}, 0, 0.38f);
        Kit::AddSign(machine, "CashMachineSign", "БАНК", {0, 2.85, -0.61}, 180, 0.38f);
    }
}

void AddZooStands(SceneObject& chunk)
{
    const CityLivingCatalog& places = *CityLivingPlaces();
    // The desk is turned to face back towards the entrance, while the feed stands below face +z,
    // towards their own points.
    AddFeedStand(chunk, "Служба зоопарка", places.zooEntrance + Vec3::Right * 1.8f, -90);
    for (const LivingPlace& stand : places.care)
        AddFeedStand(chunk, "Корм · " + stand.title, stand.point + Vec3::Back * 3.2f, 0);
}

void AddVenueInterior(SceneObject& chunk, int venueIndex)
{
    const CityVenue& venue = CityVenues()->venues.at(venueIndex);
    // Both builders share one signature and furnish relative to this child, so moving
    // venue.interior moves the whole room.
    SceneObject& root =
        chunk.CreateChild(fmt::format("VenueInterior{}", venueIndex), venue.interior);
    (venue.IsMall() ? BuildMall : BuildVenueRoom)(root, venue, venueIndex);
}

} // namespace Zolvan
