/*
 * Builds one of three sections of a street at a time: road, side street, houses, bunting, kerb
 * furniture and a walking route. All of it follows the section's centre line, and the layout rules
 * come from OldStreets. BuildHouses gathers neighbouring lots into rows, and BuildRow makes each
 * row a single drawn object while its houses keep their own collision. Neighbouring sections share
 * an end point, which must be changed in both.
 */
#include "content/city/parts/Adornments.h"
#include "content/city/parts/Furniture.h"
#include "content/city/parts/Parks.h"
#include "content/city/parts/Trees.h"
#include "content/city/parts/Works.h"
#include "content/city/places/OldStreets.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"
#include "engine/physics/BoxCollider.h"
#include "game/population/places/WalkRoutes.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr float RoadWidth = 7.5f;
/// Neighbouring houses that share a mesh.
constexpr size_t HousesPerRow = 4;
/// Metres from a row's end, which is about as far as the houses of other streets are drawn finely.
constexpr float FineWithin = 70;

/// From the Kremlin's end.
const std::array<std::vector<Vec2>, 3> Sections{{
    {{80.858, -254.66}, {275, -430}, {450, -563.7}},
    {{450, -563.7}, {720, -770}, {850, -882.9}},
    {{850, -882.9}, {1100, -1100}},
}};

/// A gap in the houses near the musician's corner.
constexpr Vec2 Garden{299.5, -473.8};
constexpr float GardenRadius = 10;

/// A house's place is at its back wall: from there a street's width ahead is still in the street.
void MakeSolid(Site& site, const Lot& lot)
{
    constexpr float Footing = 2;
    const auto& [house, spot] = lot;
    site.Claim(LandUse::Building, spot.Plan(-house.width / 2, house.width / 2, -house.depth, 0));
    house.MakeDoorSolid(site, spot);
    // The box reaches 2 m into the ground. With eaves at 10 m it is 12 m high, its middle lies at
    // 4 m, and it spans -2 to 10.
    const Vec3 size{house.width, house.EavesHeight() + Footing, house.depth};
    site.Then([name = std::string("ProfFacade_") + NameOf(house.style), size,
               back = spot.Moved({0, size.y / 2 - Footing, -size.z})](SceneObject& root) {
        // The object sits at the back wall, and the collider's centre is moved forward by half the
        // depth, so the box still covers the house.
        Kit::AddSolid(root, name, back.position, size, back.yaw).SetCenter({0, 0, size.z / 2});
    });
}

// Needs at least one lot. The middle of the first and last becomes the object's place, and the
// radius adds a whole house width to the farthest lot to take in its ends.
void BuildRow(Site& site, const std::vector<Lot>& lots, std::string name)
{
    const Vec3 middle = (lots.front().spot.position + lots.back().spot.position) / 2;
    float radius = 0;
    for (const Lot& lot : lots) {
        MakeSolid(site, lot);
        radius = std::max(radius, Distance(lot.spot.position, middle) + lot.house.width);
    }
    // Copies the lots, since the row passed in is a temporary that is gone once BuildRow returns.
    const auto draw = [lots, middle](MeshBuilder& mesh, Detail detail) {
        for (const auto& [house, spot] : lots) {
            const auto frame = mesh.At(spot.position - middle, spot.yaw);
            house.Draw(mesh, detail);
        }
    };
    site.Add({std::move(name), {middle}, {radius, 22, 4}, draw, 2, {}, {FineWithin}});
}

void BuildHouses(Site& site, std::span<const Vec2> line)
{
    std::vector<Lot> lots = OldStreets::Lots(line, Convex::Disc(Garden, GardenRadius, 12));
    // Must run before the rows are built, because they copy the houses with their shops and
    // entrances.
    OldStreets::OpenShops(site, lots);
    for (const Spot& spot : OldStreets::SpotsBetween(lots, line, 24))
        Adornments::Bunting(site, spot, 2 * OldStreets::HalfWidth, 7.4f);
    std::vector<Lot> row;
    for (size_t i = 0; i < lots.size(); ++i) {
        row.push_back(lots[i]);
        // The end of the list is tested before the next lot is read. A change of yaw ends a row at
        // a bend and between the two sides of the street, so the houses of one row stand in one
        // line.
        if (row.size() == HousesPerRow || i + 1 == lots.size() ||
            lots[i + 1].spot.yaw != lots[i].spot.yaw)
            BuildRow(site, std::exchange(row, {}), fmt::format("ProfFacades{}", i));
    }
}

} // namespace

// `section` must be 0, 1 or 2: it indexes both tables without a check.
void Places::Profsoyuznaya(Site& site, int section)
{
    const std::vector<Vec2>& line = Sections[section];
    // The pavements fill the space up to the house fronts: 12 - 3.75 = 8.25 m on each side.
    Works::Road(site, line, RoadWidth, OldStreets::HalfWidth - RoadWidth / 2);
    Works::Road(site, OldStreets::SideStreets[section], RoadWidth,
                (OldStreets::SideStreetWidth - RoadWidth) / 2);
    BuildHouses(site, line);
    for (const float side : {-1.0f, 1.0f}) {
        const std::vector<Spot> kerb = SpotsAlong(line, 16, side * (RoadWidth / 2 + 0.75f));
        for (size_t i = 0; i < kerb.size(); ++i) {
            if (!OldStreets::HasRoom(kerb[i]))
                continue;
            // Even spots have a lamp on the left and a birch on the right, odd ones the reverse.
            // Skipped spots still count, so the rhythm holds across the lanes.
            if ((i % 2 == 0) == (side < 0))
                Furniture::Lamp(site, kerb[i]);
            else
                Trees::Plant(site, kerb[i].position, Tree::Birch);
        }
    }
    OldStreets::AddRoute<ProfsoyuznayaRoute>(site, fmt::format("Chunk_Profsoyuznaya_{}", section),
                                             OldStreets::RoutePoints(line, 20));

    if (section == 0) {
        Works::Walkway(site, std::array<Vec2, 3>{{line.front(), {81, -235}, {160, -130}}}, 6);
        // The same disc was kept free of houses by BuildHouses.
        Parks::Rondel(site, Garden, GardenRadius);
        Furniture::FlowerBed(site, OnGround(Garden), 2);
    }
    if (section == 2)
        Works::Road(site, std::array<Vec2, 3>{{line.back(), {1112, -1116}, {1112, -1170}}},
                    RoadWidth, 3);
}

} // namespace Zolvan
