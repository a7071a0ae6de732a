/*
 * Places the people of two old streets, the tower, the sights and the guarded gates. Each function
 * opens a Crowd on its chunk with a block of numbers, then adds walkers, standing figures and
 * companies to it. The Crowd's name, schedule and floor hold for whoever is added afterwards, so
 * the assignments between the calls divide one crowd into groups and can't be moved freely.
 * Positions on a street are given as metres along it and aside from its middle, with negative
 * values on the left.
 */
#include "content/people/Cloths.h"
#include "content/population/citizens/Crowd.h"
#include "content/population/citizens/Crowds.h"
#include "engine/scene/Scene.h"
#include "game/conflict/army/CivicUniform.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/population/citizens/UnsteadyVisitor.h"

namespace Zolvan::Crowds {
namespace {

using enum AmbientActivity;

struct Stretch {
    Street street;
    Vec2 along; ///< Its lively part, which ends short of the lanes between the two streets.
};

/// The evening companies gather halfway through each.
constexpr Stretch Profsoyuznaya[] = {
    {{{275, -430}, {450, -563.7}}, {2, 110}},
    {{{450, -563.7}, {720, -770}}, {125, 244}},
    {{{850, -882.9}, {1100, -1100}}, {10, 200}},
};
constexpr Stretch Baumana[] = {
    {{{250, -517.5}, {550, -767.35}}, {102, 380}},
    {{{586.35, -797.63}, {720.57, -916.75}}, {0, 178}},
    {{{850, -1032.2}, {960.49, -1130.75}}, {0, 146}},
};

/// Metres from the street's middle: between the lamps and the café tables.
constexpr Vec2 PavementLanes{5.4, 6.3};
// It lies 1.3 m beyond the outermost walking lane, so that companies stand beside the stream of
// walkers.
constexpr float CompanyLane = 7.6f;

struct Sight {
    std::string_view chunk;
    const char* visitors;
    int count;
    Vec2 from; ///< Corners of the ground they walk.
    Vec2 to;
    float floor = 0;
};

// A sight's place in the table sets its block of numbers: the first gets 20 and the sixteenth 35.
// Add new ones at the end, since a row put in the middle renumbers the people of each sight after
// it, and their looks and temper with them.
constexpr Sight Sights[] = {
    {"Chunk_Palace", "PalaceVisitor", 5, {402, 303}, {455, 311}},
    {"Chunk_Millennium_Uram", "UramVisitor", 6, {2412, 648}, {2418, 695}},
    {"Chunk_Millennium_Gorky", "ParkVisitor", 4, {2725, 521}, {2775, 524}},
    {"Chunk_Millennium_Quay", "QuayVisitor", 4, {1620, 431}, {1680, 434}},
    {"Chunk_Chasha", "ChashaVisitor", 5, {165, 1586}, {220, 1592}},
    {"Chunk_ZevudMall", "Shopper", 6, {2587, -3325}, {2593, -3272}, 0.1f},
    {"Chunk_Tandem", "Shopper", 4, {-178, 2593}, {-125, 2598}},
    {"Chunk_University_kfu", "Student", 5, {635, -447}, {685, -442}},
    {"Chunk_University_kai", "Student", 5, {675, -67}, {725, -62}},
    {"Chunk_University_kgeu", "Student", 8, {-860, 2295}, {-740, 2299}},
    {"Chunk_Growth_Landmark_tandem", "MarketVisitor", 6, {385, 2662}, {435, 2668}},
    {"Chunk_Growth_Landmark_parkhouse", "Shopper", 5, {3015, 2602}, {3065, 2606}},
    {"Chunk_Growth_Landmark_kfu", "Student", 6, {1385, -528}, {1435, -522}},
    {"Chunk_Growth_Landmark_kai", "Student", 6, {1385, -31}, {1435, -26}},
    {"Chunk_Growth_Landmark_kgeu", "Student", 6, {-1485, 2722}, {-1435, 2726}},
    {"Chunk_CityZoo", "ZooVisitor", 8, {1960, -4038}, {2140, -4034.5}},
};
// The street, tower and guard crowds use blocks below this one, the highest being 14.
constexpr int FirstSightBlock = 20;

struct Gate {
    std::string_view chunk;
    Vec3 point;
    uint32_t cloth;
};

void AddGuards(SceneObject& chunk, const Gate& gate)
{
    Crowd crowd(chunk, "Guards", 11);
    crowd.name = "StaffGuard";
    crowd.disturbable = false;
    const auto cloth = Cloths::Fabric("GuardUniform", Color::Hex(gate.cloth));
    // One guard on each side, 7 m from the gate's point and 2 m towards -z.
    for (const float aside : {-7.0f, 7.0f}) {
        CitizenPlan plan = crowd.Next(Walk, std::array{gate.point.XZ() + Vec2{aside, -2}});
        // The crowd varies gender by number, so it has to be settled here, between Next and Add.
        plan.attire.female = false;
        crowd.Add(plan, 180).Object().Add<CivicUniform>().cloth = cloth;
    }
}

} // namespace

void AddProfsoyuznayaByDay(SceneObject& chunk, int section)
{
    // The section is used as an index without a check and must be 0 to 2. It also picks the block,
    // here 2 to 4.
    const auto& [street, along] = Profsoyuznaya[section];
    Crowd crowd(chunk, fmt::format("ProfsoyuznayaLife{}", section), 2 + section);
    crowd.schedule = ResidentSchedule::Daytime;
    crowd.Walkers(14, street, along, PavementLanes);
    // In section 0, whose lively part runs from 2 to 110, the two companies stand 32 m along on
    // the left and 86 m along on the right.
    crowd.Company(street.At(along.x + 30, -CompanyLane), {Talk, Talk});
    crowd.Company(street.At(along.y - 24, CompanyLane), {Talk, Phone});
    if (section != 0)
        return;

    crowd.schedule = ResidentSchedule::Weekend;
    crowd.Walkers(6, street, along, PavementLanes);
    // This point is about 19 m along and 8 m to the right, between the two evening companies at 11
    // and 24 m. The yaw turns the player towards the middle of the street.
    crowd.Standing(Guitar, {285, -448}, 37, "StreetGuitarist");
    crowd.schedule = ResidentSchedule::WeekendEvening;
    crowd.Company(street.At(24, CompanyLane), {Dance, Dance});
    crowd.Company(street.At(11, CompanyLane), {Talk, Phone});
}

void AddProfsoyuznayaByNight(SceneObject& chunk, int section)
{
    const auto& [street, along] = Profsoyuznaya[section];
    const float middle = (along.x + along.y) / 2;
    Crowd crowd(chunk, fmt::format("ProfsoyuznayaEvening{}", section), 5 + section);
    crowd.name = "EveningGroup";
    crowd.schedule = ResidentSchedule::FridaySaturdayNight;
    for (int company = 0; company < 5; ++company) {
        // Companies 14 m apart change sides in turn. With the 3 m added below, those of section 0,
        // whose middle is 56, stand at 17, 31, 45, 59 and 73 m.
        const Vec2 point = street.At(middle + 14.0f * (company - 3),
                                     company % 2 == 0 ? -CompanyLane : CompanyLane);
        // Companies 0 and 4 have one dancer, company 2 has two, and 1 and 3 have none.
        crowd.Company(point + (street.to - street.from).Normalized() * 3,
                      {Talk, company % 2 == 0 ? Dance : Talk, company == 2 ? Dance : Phone});
    }

    for (const int visitor : {0, 1}) {
        // The crowd lends just its ground height here. The visitors go straight into the chunk, so
        // its name, schedule and numbering don't reach them.
        const Vec3 place = crowd.Ground(
            street.At(middle + 24 + 9.0f * visitor, visitor == 0 ? CompanyLane : -CompanyLane));
        // The numbers are 17 to 19 for the first visitor and 25 to 27 for the second, different in
        // each section and below the crowds' thousands.
        AddCitizen(chunk, "NightVisitor", place, 140.0f * visitor,
                   {.number = 17 + 8 * visitor + section})
            .Object()
            .Add<UnsteadyVisitor>();
    }
}

void AddBaumana(SceneObject& chunk, int section)
{
    const auto& [street, along] = Baumana[section];
    Crowd crowd(chunk, fmt::format("BaumanaLife{}", section), 12 + section);
    crowd.name = "BaumanaWalker";
    // These eight keep the default schedule and the lanes next to the middle. The daytime walkers
    // added below use lanes further out.
    crowd.Walkers(8, street, along, {0.4, 2.2});
    crowd.schedule = ResidentSchedule::Daytime;
    crowd.Walkers(section == 0 ? 18 : 12, street, along, {4.7, 5.4});
    crowd.Company(street.At(along.x + 47, 0), {Talk, Talk, Phone});
    crowd.Company(street.At(along.y - 40, 0), {Talk, Talk});
    if (section != 2)
        return;
    // The area is 14 by 30 m, so they walk along z. The company below stands 5 m outside its edge.
    crowd.Walkers(8, Rect::Between({1008, -1208}, {1022, -1178}));
    crowd.Company({1027, -1186}, {Phone, Talk, Talk});
}

void AddTowerVisitors(SceneObject& chunk)
{
    Crowd crowd(chunk, "TowerVisitors", 8);
    crowd.name = "SuyumbikeVisitor";
    crowd.Company({16, 275}, {Talk, Talk});
    crowd.Standing(Phone, {31, 274}, -20);
    crowd.Standing(Walk, {32.2, 274.6}, -25);
    crowd.Walker(std::array<Vec2, 2>{{{40, 277}, {40, 308}}});
    crowd.Walker(std::array<Vec2, 3>{{{8, 277}, {8, 308}, {34, 308}}});
}

void AddVisitors(SceneObject& chunk)
{
    const std::string& id = chunk.GetScene().Name();
    // A scene that isn't in the table gets no visitors. No name is in both this table and the
    // gates, so a chunk gets strollers or guards, not both.
    if (const auto sight = std::ranges::find(Sights, id, &Sight::chunk);
        sight != std::end(Sights)) {
        Crowd crowd(chunk, "Visitors", FirstSightBlock + static_cast<int>(sight - Sights));
        crowd.name = sight->visitors;
        crowd.floor = sight->floor;
        crowd.Walkers(sight->count, Rect::Between(sight->from, sight->to));
    }

    const Gate gates[] = {{"Chunk_Army_North", CivicLocations::Recruit, 0x59643f},
                          {"Chunk_Army_South", CivicLocations::Supply, 0x59643f},
                          {"Chunk_Prison", CivicLocations::Release, 0x46526b}};
    if (const auto gate = std::ranges::find(gates, id, &Gate::chunk); gate != std::end(gates))
        AddGuards(chunk, *gate);
}

} // namespace Zolvan::Crowds
