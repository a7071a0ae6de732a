/*
 * Builds an underground line from one table of stops: stations, the tunnels between them and two
 * trains. AddMetro first turns the stops into station records inside a MetroLine, then lays
 * tunnels between neighbours at distances taken from its timetable, walls up the two outer ends
 * and adds the trains. Tunnels and trains start inactive and are handed to the line in its lists,
 * so switching them on is left to other code. The map's labels come from the same table.
 */
#include "content/population/transit/Metro.h"

#include "content/city/land/Terrain.h"
#include "content/population/transit/Coachwork.h"
#include "content/population/transit/MetroStations.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/WorldText.h"
#include "game/population/transit/MetroLine.h"
#include "game/population/transit/MetroTrainVisual.h"
#include "hud/map/CityMapAtlas.h"

namespace Zolvan {
namespace {

struct Stop {
    const char* title;
    Vec2 entrance;
    // In degrees, turning the hall's +z towards the next stop. From the first stop to the second
    // the way runs straight down z, thus 180; the third is reached at 180 and left at about 162,
    // and takes 170 between them.
    float yaw;
    uint32_t accent;
};

// A height shared by the halls, not a depth below each entrance, so the platforms stay level
// however the ground rises.
constexpr float Depth = -45;
// The order is that of the line: neighbours in the table are joined by a tunnel, and the first and
// last become its ends.
constexpr Stop Stops[] = {{"Авиастроительная", {-1260, 7590}, 180, 0x3f7fc0},
                          {"Северная", {-1260, 6090}, 180, 0x5aa7b8},
                          {"Заводская", {-1260, 4590}, 170, 0xc0653a},
                          {"Парковая", {-760, 3090}, 155, 0x4f9a5a},
                          {"Чаша", {60, 1660}, 165, 0xb8863a},
                          {"Кремль", {50, -140}, 160, 0x1f9a9a},
                          {"Площадь встреч", {1070, -1180}, 140, 0xb0444a},
                          {"Озёрная", {1865, -2160}, 145, 0x3a86b0},
                          {"Торговая", {2540, -3330}, 140, 0xd08a2e},
                          {"Проспект", {3740, -4410}, 130, 0x7a62b0},
                          {"Дубравная", {4990, -5410}, 130, 0x5f8a3a}};

constexpr Coachwork Car{.halfWidth = 1.45f,
                        .halfLength = 8.7f,
                        .skirt = -0.6f,
                        .floor = -0.16f,
                        .sill = 0.8f,
                        .lintel = 2,
                        .roof = 2.55f,
                        .leafWidth = 0.66f,
                        .doorways = {-4, 4},
                        .doorsOnBothSides = true,
                        .paint = Color::Hex(0x2f9c8f),
                        .trim = Color::Hex(0xf1f3f2)};
constexpr Bounds CarBounds{{-1.5, -1.3, -9.1}, {1.5, 2.6, 9.1}};

/// A tunnel is cut into pieces about this long, each of straight lengths.
constexpr float PieceLength = 100;
constexpr int LengthsPerPiece = 8;
/// Neighbouring lengths reach into each other by this much, which closes the gaps at bends.
constexpr float LengthOverlap = 0.6f;
/// From a platform's middle to the tunnel, whose first length must not reach into the hall.
constexpr float TunnelMouth = MetroStations::HalfLength + LengthOverlap / 2;

void DrawCar(MeshBuilder& mesh)
{
    Car.DrawCabin(mesh);
    for (const float side : {-1.0f, 1.0f}) {
        // Benches have to keep clear of the doorways at z -4 and 4: the wide ones span 5 to 7.6,
        // and the narrow ones stay within 1.85 of the middle.
        for (const auto& [z, width] :
             {Vec2{-6.3, 2.6}, {-1.25, 1.2}, {0, 1.2}, {1.25, 1.2}, {6.3, 2.6}}) {
            const auto bench = mesh.At({1.05f * side, -0.55, z}, -90 * side);
            DrawPassengerSeat(mesh, width, Color::Hex(0xc8553d));
        }
        mesh.Tint(Color::Hex(0x2a2d33))
            .Box({0, -0.85, 6 * side}, {2.3, 0.6, 2.6})
            .Box({0, -0.4, 8.85f * side}, {0.4, 0.25, 0.4});
        // Dark panels behind the destination signs. Their faces end at 8.72 and 1.46, so the signs
        // that AddTrain puts at 8.73 and 1.47 stay just in front.
        mesh.Box({0, 2.2, 8.7f * side}, {1.9, 0.3, 0.04})
            .Box({1.45f * side, 2.2, 0}, {0.02, 0.3, 3});
        for (const float x : {-0.75f, 0.75f})
            mesh.Tint(Color::Hex(0xfffbe8)).Box({x, 0.2, 8.7f * side}, {0.3, 0.18, 0.05});
    }
    Car.DrawShell(mesh);
}

MetroTrainVisual& AddTrain(SceneObject& line, int number)
{
    static const auto body = MakeLamplitMesh("MetroCar", CarBounds, DrawCar);
    auto& train = line.CreateChild(fmt::format("MetroTrain{}", number)).Add<MetroTrainVisual>();
    train.Object().SetActive(false);
    for (int index = 0; index < 3; ++index) {
        SceneObject& car = Kit::AddMesh(train.Object(), fmt::format("Car{}", index), body).Object();
        train.cars.emplace_back(car);
        // Set for the middle car alone, so the train's list of leaves holds one door. The empty
        // pose gives the door in the car's own frame; BoardingPlace asks the same function, which
        // keeps the door and the marked place together.
        std::optional<Vec3> entry;
        if (index == 1)
            entry = MetroLine::DoorPoint({}, number - 1);
        Car.AddDoors(car, entry, train.doors, train.doorClosed);
        for (const float side : {-1.0f, 1.0f})
            train.displays.emplace_back(Kit::AddSign(car, "Destination", "", {1.47f * side, 2.2, 0},
                                                     90 * side, 0.22f, Color::Hex(0xffb52e)));
        // Gives -1, 0 and 1: the outer cars get a sign on their free end, and the middle one has
        // none there.
        if (const float end = index - 1.0f; end != 0)
            train.displays.emplace_back(Kit::AddSign(car, "Destination", "", {0, 2.2, 8.73f * end},
                                                     end > 0 ? 0 : 180, 0.16f,
                                                     Color::Hex(0xffb52e)));
    }
    return train;
}

void DrawTunnel(MeshBuilder& mesh, const std::vector<Vec3>& path)
{
    using namespace MetroStations;
    for (size_t index = 0; index + 1 < path.size(); ++index) {
        const Vec3 run = path[index + 1] - path[index];
        const auto frame = mesh.At(path[index] + run / 2, run.Yaw());
        const float length = run.Length() + LengthOverlap;
        const float tone = index % 2 == 0 ? 1 : 0.88f;
        mesh.Tint(Color::Hex(0x2c2d31).Shaded(tone))
            .Box({0, TrackBed - 0.1f, 0}, {2 * HalfWidth, 0.2, length})
            .Box({0, 3.82, 0}, {2 * HalfWidth, 0.2, length});
        // Keeps the tint of the floor. It fills the middle from -4 to 4 and so gives the two
        // tracks bores of their own.
        mesh.Box({0, 1.2, 0}, {8, 5.2, length});
        DrawRails(mesh, length);
        for (const float side : {-1.0f, 1.0f}) {
            mesh.Tint(Color::Hex(0x3d3e44).Shaded(tone))
                .Box({side * HalfWidth, 1.2, 0}, {0.2, 5.4, length});
            for (const float x : {4.0f, HalfWidth - 0.1f}) {
                mesh.Tint(Color::Hex(0x17181b)).Box({side * x, 1.1, 0}, {0.1, 0.3, length});
                mesh.Tint(Color::Hex(0xffe2a0)).Box({side * x, 1.8, 0}, {0.14, 0.16, 0.7});
            }
        }
    }
}

void AddTunnel(MetroLine& line, float from, float to)
{
    const MetroTimetable& track = line.Timetable();
    // Rounding up keeps pieces at 100 or shorter: a stretch of 1250 gives 13 of about 96.
    const int pieces = Math::CeilToInt((to - from) / PieceLength);
    for (int piece = 0; piece < pieces; ++piece) {
        // Maps a share of this piece to a point of the track. A share of 1 here and of 0 in the
        // next piece give the same distance, so the pieces meet.
        const auto at = [&](float share) {
            return track.Point(Math::Lerp(from, to, (piece + share) / pieces));
        };
        std::vector<Vec3> path;
        for (int step = 0; step <= LengthsPerPiece; ++step)
            path.push_back(at(static_cast<float>(step) / LengthsPerPiece) - at(0.5f));
        const auto mesh = MakeLamplitMesh(
            "MetroTunnel", Bounds::Around({}, {PieceLength + 20, 10, PieceLength + 20}),
            [path](MeshBuilder& tunnel) { DrawTunnel(tunnel, path); });
        MeshRenderer& tunnel =
            Kit::AddMesh(line.Object(), "MetroTunnel", mesh, Materials::Palette(), at(0.5f));
        tunnel.castShadows = false;
        tunnel.Object().SetActive(false);
        line.tunnels.emplace_back(tunnel.Object());
    }
}

} // namespace

void AddMetro(SceneObject& map)
{
    auto& line = map.CreateChild("MetroLine").Add<MetroLine>();
    for (const Stop& stop : Stops) {
        MetroStation station{stop.title, Vec3::FromXZ(stop.entrance, Depth),
                             Terrain::Ground(stop.entrance), Quat::FromYaw(stop.yaw)};
        // Fills in the record's hall and street, so it has to run before the record is moved into
        // the line.
        MetroStations::Build(line.Object(), station, Color::Hex(stop.accent));
        line.stations.push_back(std::move(station));
    }
    for (int station = 0; station + 1 < std::ssize(Stops); ++station)
        AddTunnel(line, line.Timetable().StopDistance(station) + TunnelMouth,
                  line.Timetable().StopDistance(station + 1) - TunnelMouth);
    // Needs the hall that Build made. The first station has no tunnel behind it, and the last has
    // none ahead.
    MetroStations::CloseEnd(line.stations.front(), -1);
    MetroStations::CloseEnd(line.stations.back(), 1);
    line.trains = {AddTrain(line.Object(), 1), AddTrain(line.Object(), 2)};
}

std::vector<CityMapPlace> MetroPlaces()
{
    std::vector<CityMapPlace> places;
    for (const Stop& stop : Stops)
        places.push_back({fmt::format("Метро · {}", stop.title), stop.entrance});
    return places;
}

} // namespace Zolvan
