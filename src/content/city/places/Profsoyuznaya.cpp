#include "content/city/parts/Furniture.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/OldStreets.h"
#include "content/city/places/Places.h"
#include "game/population/places/WalkRoutes.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr float RoadWidth = 7.5f;
/// Neighbouring houses that share a mesh.
constexpr size_t HousesPerRow = 4;

/// From the Kremlin's end.
const std::array<std::vector<Vec2>, 3> Sections{{
    {{80.858, -254.66}, {275, -430}, {450, -563.7}},
    {{450, -563.7}, {720, -770}, {850, -882.9}},
    {{850, -882.9}, {1100, -1100}},
}};

void BuildRow(Site& site, const std::vector<Lot>& lots, std::string name)
{
    const Vec3 middle = (lots.front().spot.position + lots.back().spot.position) / 2;
    float radius = 0;
    for (const auto& [house, spot] : lots) {
        house.MakeSolid(site, spot, std::string("ProfFacade_") + NameOf(house.style));
        radius = std::max(radius, Distance(spot.position, middle) + house.width);
    }
    const auto draw = [lots, middle](MeshBuilder& mesh, Detail detail) {
        for (const auto& [house, spot] : lots) {
            const auto frame = mesh.At(spot.position - middle, spot.yaw);
            house.Draw(mesh, detail);
        }
    };
    site.Add({std::move(name), {middle}, {radius, 22, 4}, draw, 2});
}

void BuildHouses(Site& site, std::span<const Vec2> line)
{
    std::vector<Lot> lots = OldStreets::Lots(line);
    OldStreets::OpenShops(site, lots);
    std::vector<Lot> row;
    for (size_t i = 0; i < lots.size(); ++i) {
        row.push_back(lots[i]);
        if (row.size() == HousesPerRow || i + 1 == lots.size() ||
            lots[i + 1].spot.yaw != lots[i].spot.yaw)
            BuildRow(site, std::exchange(row, {}), fmt::format("ProfFacades{}", i));
    }
}

} // namespace

void Places::Profsoyuznaya(Site& site, int section)
{
    const std::vector<Vec2>& line = Sections[section];
    Works::Road(site, line, RoadWidth, OldStreets::HalfWidth - RoadWidth / 2);
    Works::Road(site, OldStreets::SideStreets[section], RoadWidth,
                (OldStreets::SideStreetWidth - RoadWidth) / 2);
    BuildHouses(site, line);
    for (const float side : {-1.0f, 1.0f}) {
        const std::vector<Spot> kerb = SpotsAlong(line, 16, side * (RoadWidth / 2 + 0.75f));
        for (size_t i = 0; i < kerb.size(); ++i) {
            if (!OldStreets::HasRoom(kerb[i]))
                continue;
            if ((i % 2 == 0) == (side > 0))
                Furniture::Lamp(site, kerb[i]);
            else
                Trees::Plant(site, kerb[i].position, Tree::Birch);
        }
    }
    OldStreets::AddRoute<ProfsoyuznayaRoute>(site, fmt::format("Chunk_Profsoyuznaya_{}", section),
                                             OldStreets::RoutePoints(line, 20));

    if (section == 0)
        Works::Walkway(site, std::array<Vec2, 3>{{line.front(), {81, -235}, {160, -130}}}, 6);
    if (section == 2)
        Works::Road(site, std::array<Vec2, 3>{{line.back(), {1112, -1116}, {1112, -1170}}},
                    RoadWidth, 3);
}

} // namespace Zolvan
