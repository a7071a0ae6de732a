/*
 * Builds the buses of route 407, their shelters and a driverless shuttle. A table of waypoints
 * becomes a CityBusTraffic with its route and stop indices, and each vehicle is a CityBusVisual
 * below it, registered in its list of buses. AddVehicle sets up what bus and shuttle share, namely
 * an inactive visual and an inactive hull, and the callers then fill the visual with meshes. The
 * body comes from a Coachwork, so the measures there, the fittings drawn here and the signs have
 * to agree. The shelters are placed from the same table as the route, in a separate call.
 */
#include "content/population/transit/Buses.h"

#include "content/city/land/Terrain.h"
#include "content/people/Humanoid.h"
#include "content/population/transit/Coachwork.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "game/population/transit/AutonomousShuttle.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"

#include <numbers>

namespace Zolvan::Buses {
namespace {

// A point without a stop name is merely passed through.
struct Waypoint {
    Vec2 point;
    const char* stop = nullptr;
};

// The loop is closed by repeating the first point at the end. The last point must not be a stop,
// because AddStops looks at the point after each stop to find the bus's heading.
constexpr Waypoint Route[] = {{{35, -745}},
                              {{65, -775}, "Южный спуск"},
                              {{355, -1065}, "Канал"},
                              {{645, -1355}, "Старое здание"},
                              {{750, -1460}},
                              {{905, -1305}},
                              {{875, -1275}, "Площадь встреч"},
                              {{585, -985}, "Фонарная"},
                              {{295, -695}, "Верхняя улица"},
                              {{190, -590}},
                              {{35, -745}}};
constexpr Waypoint ShuttleRoute[] = {{{5200, 2500}}, {{5260, 2500}, "Юг"},    {{5320, 2500}},
                                     {{5320, 2620}}, {{5260, 2620}, "Север"}, {{5200, 2620}},
                                     {{5200, 2500}}};

constexpr Color Red = Color::Hex(0xd3302f);
constexpr Color Cream = Color::Hex(0xf4f1ea);
constexpr Color Black = Color::Hex(0x1b1d21);
constexpr Color Amber = Color::Hex(0xffb52e);

// A doorway reaches one leaf width to either side of its centre: here from -0.78 to 0.48 and from
// 3.17 to 4.43. The centres must run from rear to front, the order in which the side wall is cut.
constexpr Coachwork Bus{.halfWidth = 1.25f,
                        .halfLength = 5.4f,
                        .skirt = 0.36f,
                        .floor = 0.62f,
                        .sill = 1.45f,
                        .lintel = 2.62f,
                        .roof = 3.1f,
                        .leafWidth = 0.63f,
                        .doorways = {-0.15f, 3.8f},
                        .paint = Red,
                        .trim = Cream};
// With leaves 0.01 wide the doorways shrink to slits of 2 cm, so the sides look closed. No door
// leaves are added to the shuttle.
constexpr Coachwork Shuttle{.halfWidth = 1.1f,
                            .halfLength = 2.6f,
                            .skirt = 0.4f,
                            .floor = 0.62f,
                            .sill = 1.25f,
                            .lintel = 2.3f,
                            .roof = 2.65f,
                            .leafWidth = 0.01f,
                            .doorways = {-0.7f, 0.7f},
                            .paint = Cream,
                            .trim = Color::Hex(0x39b8c9)};
// Serves both cabins, so it has to enclose the larger one, the bus.
constexpr Bounds CabinBounds{{-1.3, 0, -5.5}, {1.3, 3, 5.5}};
// The seat's base starts 0.35 above its origin, so a height of 0.25 puts it at 0.6, just below the
// floor at 0.62. The driver's figure uses the same point.
constexpr Vec3 DriverSeat{-0.65, 0.25, 4.1};
// Both axles keep clear of the doorways. The arches and the wheels are placed from these values,
// so they move together.
constexpr float Axles[] = {2.3f, -2.9f};

void DrawBus(MeshBuilder& mesh)
{
    Bus.DrawShell(mesh);
    mesh.Use(Surface::Glossy, Cream)
        .BevelBox({0, 3.17, 1.6}, {1.7, 0.26, 2.4}, 0.1f)
        .BevelBox({0, 3.13, -3}, {0.9, 0.12, 0.9}, 0.04f);
    mesh.Use(Surface::Matte, Black)
        .Box({0, 2.78, 5.4}, {1.6, 0.28, 0.04})
        .Box({0, 2.78, -5.4}, {0.7, 0.28, 0.04})
        .Box({0, 0.86, 5.4}, {0.8, 0.22, 0.03});
    for (const float side : {-1.0f, 1.0f}) {
        mesh.Use(Surface::Matte, Black)
            .Beam({1.2f * side, 2.6, 5.1}, {1.5f * side, 2.45, 5.5}, {0.04, 0.04})
            .BevelBox({1.5f * side, 2.25, 5.5}, {0.2, 0.42, 0.08}, 0.03f);
        for (const float z : Axles) {
            // The frame lasts as long as this variable, hence a name for something that isn't used
            // again. It ends with each turn of the loop, which puts the lamps below back in the
            // bus's own frame. The arch lies 4 mm outside the wall so that the two surfaces don't
            // coincide.
            const auto wall = mesh.At({side * (Bus.halfWidth + 0.004f), Bus.skirt, z}, 90 * side);
            mesh.Plate(Outlines::RoundArch(1.2f, 0.74f));
        }
        mesh.Use(Surface::Lantern, Color::Hex(0xfff6dc))
            .BevelBox({0.68f * side, 0.9, 5.4}, {0.34, 0.18, 0.06}, 0.025f);
        mesh.Use(Surface::Glossy, Color::Hex(0x7c1418))
            .Box({0.7f * side, 1, -5.4}, {0.2, 0.44, 0.04});
    }
}

void DrawBusCabin(MeshBuilder& mesh)
{
    Bus.DrawCabin(mesh);
    for (int seat = 0; seat < CityBusVisual::Capacity; ++seat) {
        const auto place = mesh.At(CityBusVisual::SeatOffset(seat));
        DrawPassengerSeat(mesh, 0.62f, Color::Hex(0x3a6ab0));
    }
    // The dashboard is in the bus's frame and is drawn before the driver's frame begins. The
    // steering wheel comes after it and is measured from the seat.
    mesh.Tint(Color::Hex(0x33373e)).BevelBox({-0.3, 1.2, 5.05}, {1.6, 0.5, 0.4}, 0.08f);
    const auto driver = mesh.At(DriverSeat);
    DrawPassengerSeat(mesh, 0.55f, Color::Hex(0x33373e));
    const auto column = mesh.At({0, 1.15, 0.55}, Quat::Euler(-25, 0, 0));
    mesh.Torus({}, 0.22f, 0.025f, 12);
}

void DrawWheel(MeshBuilder& mesh)
{
    constexpr float Radius = CityBusVisual::WheelRadius;
    // The wheel is drawn round a vertical axis and laid on its side, so that its axle runs along
    // x.
    const auto upright = mesh.At({}, Quat::Euler(0, 0, 90));
    mesh.Use(Surface::Matte, Color::Hex(0x26272b))
        .Lathe({},
               {{0, -0.15},
                {Radius - 0.05f, -0.15},
                {Radius, -0.1},
                {Radius, 0.1},
                {Radius - 0.05f, 0.15},
                {0, 0.15}},
               18);
    // Hub and bolts go right through the tyre: 0.15 to each side for the tyre, 0.16 for the hub
    // and 0.165 for the bolts. Both faces look alike, and one mesh serves both sides of the bus.
    mesh.Use(Surface::Metal, Color::Hex(0xc9ccd2)).Cylinder({0, -0.16, 0}, 0.29f, 0.32f, 14);
    for (const Vec2 bolt : Outlines::Ellipse({0.19, 0.19}, 6))
        mesh.Use(Surface::Matte, Black).Cylinder(Vec3::FromXZ(bolt, -0.165f), 0.035f, 0.33f, 5);
}

void DrawBrakeLamps(MeshBuilder& mesh)
{
    // A mesh of its own, so that the lamps can be switched apart from the body. They reach 1.5 cm
    // behind the dark housings that DrawBus puts at the rear.
    for (const float x : {-0.7f, 0.7f})
        mesh.Use(Surface::Glowing, Color::Hex(0xff3a30)).Box({x, 1.08, -5.42}, {0.17, 0.22, 0.03});
}

CityBusTraffic& AddTraffic(SceneObject& parent, std::string name, std::span<const Waypoint> route)
{
    auto& traffic = parent.CreateChild(std::move(name)).Add<CityBusTraffic>();
    for (const auto& [point, stop] : route) {
        // The size is read before the point is added, so it is the index that this point is about
        // to get. Route 407 yields 1, 2, 3, 6, 7 and 8.
        if (stop)
            traffic.stopIndices.push_back(static_cast<int32_t>(traffic.route.size()));
        traffic.route.push_back(Vec3::FromXZ(point, Terrain::Plain));
    }
    return traffic;
}

CityBusVisual& AddVehicle(CityBusTraffic& traffic, std::string name, const Coachwork& body)
{
    auto& bus = traffic.Object().CreateChild(std::move(name)).Add<CityBusVisual>();
    bus.visual = bus.Object().CreateChild("Visual");
    // Visual and hull both start switched off, so a new vehicle is neither seen nor solid until
    // something activates them.
    bus.visual->SetActive(false);

    // It ends so far below the road that the shortest way out of it is never up or down.
    constexpr float Depth = 1;
    // For the bus the box is 4.1 high with its centre at 1.05, and so reaches from -1 to the roof
    // at 3.1.
    const float height = body.roof + Depth;
    bus.hull = Kit::AddSolid(bus.Object(), "BusCollision", {0, (body.roof - Depth) / 2, 0},
                             {2 * body.halfWidth, height, 2 * body.halfLength})
                   .Object();
    bus.hull->SetActive(false);
    bus.bow = bus.hull->CreateChild("Bow");
    // A square turned by 45 degrees, whose diagonal equals the body's width. For the bus the side
    // is 1.77 and the diagonal 2.5, so the front corner meets the nose at 5.4 and the side corners
    // meet the flanks.
    const float side = body.halfWidth * std::numbers::sqrt2_v<float>;
    Kit::AddSolid(*bus.bow, "BusCollision", {0, 0, body.halfLength - body.halfWidth},
                  {side, height, side}, 45);
    traffic.buses.emplace_back(bus);
    return bus;
}

void BuildBus(CityBusVisual& bus, int number)
{
    // Made on the first call and shared by the whole fleet.
    static const auto shell = Kit::MakeMesh("BusBody", DrawBus);
    static const auto cabin = MakeLamplitMesh("BusCabin", CabinBounds, DrawBusCabin);
    static const auto wheel = Kit::MakeMesh("BusWheel", DrawWheel);
    static const auto lamps = Kit::MakeMesh("BusBrakeLamps", DrawBrakeLamps);

    SceneObject& visual = *bus.visual;
    Kit::AddMesh(visual, "Body", shell);
    Kit::AddMesh(visual, "Cabin", cabin).castShadows = false;
    bus.brakeLamps = Kit::AddMesh(visual, "BrakeLamps", lamps).Object();
    // The wheels are listed front axle first, and left before right on each axle.
    for (const float z : Axles) {
        for (const float x : {-1.12f, 1.12f})
            bus.wheels.emplace_back(Kit::AddMesh(visual, "Wheel", wheel, Materials::Palette(),
                                                 {x, CityBusVisual::WheelRadius, z})
                                        .Object());
    }
    // The drivers differ by number and repeat after six buses: bus 1 passes 0 and 13, bus 6 passes
    // 1 and 7.
    AddSeatedFigure(visual, DriverSeat, 0, number % 3 == 0 ? 1 : 0, number % 2 == 0 ? 7 : 13);
    // Leaves are hung in each doorway, but just those of the boarding doorway are recorded in the
    // bus's lists.
    Bus.AddDoors(visual, CityBusVisual::BoardingOffset, bus.doors, bus.closedDoorPositions);
    // The lettering stands 1 cm in front of the black boards, whose faces are at 5.42.
    Kit::AddSign(visual, "FrontSign", "407 Канал", {0, 2.78, 5.43}, 0, 0.25f, Amber);
    Kit::AddSign(visual, "RearSign", "407", {0, 2.78, -5.43}, 180, 0.25f, Amber);
    for (const float side : {-1.0f, 1.0f})
        Kit::AddSign(visual, "SideSign", "407 · КАЗАНЬ", {1.26f * side, 2.78, 0}, 90 * side, 0.24f,
                     Cream);
}

/// Open towards +z.
void DrawShelter(MeshBuilder& mesh)
{
    mesh.Use(Surface::Glossy, Red).BevelBox({0, 2.72, 0.1}, {5.2, 0.4, 1.9}, 0.06f);
    // The lamp's top is 1 cm inside the roof, whose underside is at 2.52, so no gap shows.
    mesh.Use(Surface::Lantern, Cream).Box({0, 2.51, 0.1}, {4.6, 0.04, 0.5});
    for (const float x : {-2.4f, -0.8f, 0.8f, 2.4f})
        mesh.Use(Surface::Metal, Color::Hex(0x4a4e56)).Box({x, 1.28, -0.7}, {0.09, 2.56, 0.09});
    mesh.Box({-2.4, 1.28, 0.6}, {0.09, 2.56, 0.09}).Box({2.4, 1.35, 0}, {0.12, 2.3, 1.35});
    mesh.Box({-1.4, 0.21, -0.4}, {0.06, 0.42, 0.36}).Box({1.4, 0.21, -0.4}, {0.06, 0.42, 0.36});
    mesh.Use(Surface::Lantern, Color::Hex(0x8fc7d9)).Box({2.4, 1.4, 0}, {0.14, 1.7, 1.1});
    mesh.Use(Surface::Timber, Color::Hex(0xb98552)).Box({0, 0.45, -0.4}, {3.4, 0.06, 0.44});
    mesh.Use(Surface::Glass, Color::Hex(0xa9cbd9))
        .Box({0, 1.4, -0.7}, {4.8, 2.2, 0.02})
        .Box({-2.4, 1.4, -0.05}, {0.02, 2.2, 1.3});
}

} // namespace

void AddFleet(SceneObject& map)
{
    CityBusTraffic& traffic = AddTraffic(map, "BusRoute407", Route);
    // Counted from 1, as the number is part of the bus's name.
    for (int number = 1; number <= CityBusTraffic::FleetSize; ++number)
        BuildBus(AddVehicle(traffic, fmt::format("Bus{}", number), Bus), number);
}

void AddStops(SceneObject& chunk)
{
    static const auto mesh = Kit::MakeMesh("BusShelter", DrawShelter);
    for (size_t index = 0; index < std::size(Route); ++index) {
        if (!Route[index].stop)
            continue;
        // The pose of a bus waiting at the stop, facing the next point. No stop lies on a corner
        // of the route, so this is also the direction in which it arrives.
        const Pose bus{
            Terrain::Ground(Route[index].point),
            Quat::LookRotation(Vec3::FromXZ(Route[index + 1].point - Route[index].point))};
        // To the right of the bus and level with its boarding door. The bus's side is 1.25 from
        // its middle, which leaves 3.95 m to the shelter's origin.
        const Vec3 besideTheDoor{5.2f, 0, CityBusVisual::BoardingOffset.z};
        // The shelter opens towards its own +z, and a quarter turn to the left of the bus's
        // heading makes that side face the road.
        SceneObject& shelter = Kit::AddMesh(chunk, "BusShelter", mesh, Materials::Palette(),
                                            bus.ToWorld(besideTheDoor), bus.rotation.Yaw() - 90)
                                   .Object();
        Kit::AddSolid(shelter, "ShelterWall", {0, 1.3, -0.5}, {4.9, 2.6, 0.5});
        Kit::AddSolid(shelter, "ShelterRoof", {0, 2.72, 0.1}, {5.2, 0.4, 1.9});
        // The roof's front edge is at 1.05, so the sign sits 1 cm before it.
        Kit::AddSign(shelter, "BusStop407", fmt::format("407 · {}", Route[index].stop),
                     {0, 2.72, 1.06}, 0, 0.28f, Cream);
    }
}

void AddShuttle(SceneObject& chunk)
{
    // A traffic of its own keeps the shuttle's route and speed apart from those of the buses.
    CityBusTraffic& traffic = AddTraffic(chunk, "ShuttleLoop", ShuttleRoute);
    traffic.cruiseSpeed = 4;
    CityBusVisual& shuttle = AddVehicle(traffic, "AutonomousShuttle", Shuttle);
    shuttle.Object().Add<AutonomousShuttle>();
    Kit::AddModel(*shuttle.visual, "Body", [](MeshBuilder& mesh) {
        Shuttle.DrawShell(mesh);
        mesh.Use(Surface::Metal, Black).Cylinder({0, Shuttle.roof, 1.6}, 0.16f, 0.2f);
        // The strip runs through the whole body and shows 2 cm beyond each end.
        mesh.Use(Surface::Glowing, Color::Hex(0x6fe6ff)).Box({0, 0.92, 0}, {1.2, 0.06, 5.24});
        // Four glowing discs at the corners of a rectangle. Their tops are at 0.4, level with the
        // skirt, where the bus has wheels.
        for (const Vec2 pad : Outlines::Rectangle({1.2, 3.4}))
            mesh.Cylinder(Vec3::FromXZ(pad, 0.3f), 0.4f, 0.1f);
    });
    Kit::AddMesh(*shuttle.visual, "Cabin",
                 MakeLamplitMesh("ShuttleCabin", CabinBounds, [](MeshBuilder& mesh) {
                     Shuttle.DrawCabin(mesh);
                     for (const float end : {-1.0f, 1.0f}) {
                         // A seat faces +z, so the front bench is turned round and the two face
                         // each other.
                         const auto bench = mesh.At({0, 0.25, 2 * end}, end > 0 ? 180 : 0);
                         DrawPassengerSeat(mesh, 1.6f, Shuttle.trim);
                     }
                 }));
}

} // namespace Zolvan::Buses
