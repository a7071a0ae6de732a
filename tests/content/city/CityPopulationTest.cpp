/*
 * Checks that the city's inhabitants and passengers have free ground wherever their routes and
 * stops put them. Citizens and most animals are tested along their whole routes, ducks only for
 * deep water at their route points. Other tests compare what figures at a service talk about with
 * the service itself, and follow a bus through its cycle to examine each place where it opens for
 * boarding. Chunks must be loaded before objects in them are looked up, so those loads come first.
 */
#include "CityTest.h"
#include "game/population/animals/CityAnimal.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/dialogue/NpcDialogue.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/population/transit/MetroLine.h"
#include "game/session/rides/PlayerRides.h"
#include "game/world/WaterSurface.h"

namespace Zolvan {
namespace {

class CityPopulation : public CityTest {
protected:
    /// Nothing steers a citizen or an animal, so its route must lie on open ground.
    static void ExpectWalkable(const std::string& name, const std::vector<Vec3>& route)
    {
        for (size_t point = 0; point < route.size(); ++point) {
            const Vec3 here = route[point];
            // The first point has no leg leading to it, so it is paired with itself and only the
            // place is checked.
            const Vec3 before = route[point == 0 ? 0 : point - 1];
            LoadAt(here);
            // Looks from 1 above the point to 1 below it; ground further off counts as missing,
            // and ground that is found may differ by less than 0.07.
            const auto ground = Physics::Raycast(here + Vec3::Up, Vec3::Down, 2, Environment);
            EXPECT_TRUE(ground && std::abs(ground->point.y - here.y) < 0.07f)
                << name << " is off the ground at " << Shown(here);
            std::vector<Ref<Collider>> obstacles;
            // The capsule's lower end is 0.2 above the route, so kerbs and small bumps do not
            // count as obstacles. The two heights differ by 0.01 so that its axis has some length
            // even when both points are the same.
            Physics::OverlapCapsule(before + Vec3::Up * 0.45f, here + Vec3::Up * 0.46f, 0.25f,
                                    obstacles, Environment);
            EXPECT_TRUE(obstacles.empty())
                << name << " meets " << obstacles.front()->Name() << " between " << Shown(before)
                << " and " << Shown(here);
        }
    }

    static const std::vector<Ref<AmbientCitizen>>& CitizensOf(std::string_view district)
    {
        return Objects::FindByName(district)->Require<AmbientDistrict>().citizens;
    }
};

TEST_F(CityPopulation, EveryoneHasAnIdOfTheirOwnAndAWayThatIsFree)
{
    // Loads the named places first, so that the citizens and animals living there are among those
    // found below and clashing ids have had their chance to be logged.
    LoadNamedChunks();
    EXPECT_EQ(Logged("Duplicate NPC id"), 0);
    EXPECT_EQ(CitizensOf("LivingDistrict").size(), 64u);
    EXPECT_EQ(CitizensOf("ProfsoyuznayaLife0").size(), 29u);

    for (const Ref<AmbientCitizen>& citizen : Objects::FindAll<AmbientCitizen>())
        ExpectWalkable(citizen->Name(), citizen->route);
    for (const Ref<CityAnimal>& animal : Objects::FindAll<CityAnimal>()) {
        if (animal->kind == CityAnimalKind::Duck) {
            for (const Vec3& point : animal->route) {
                LoadAt(point);
                EXPECT_TRUE(WaterSurface::Deep(point)) << "a duck is aground at " << Shown(point);
            }
        } else if (animal->kind != CityAnimalKind::Pigeon) {
            ExpectWalkable(animal->Name(), animal->route);
        }
    }
}

TEST_F(CityPopulation, WhoeverStandsAtAServiceSpeaksOfIt)
{
    // The loop demands a dialogue of the service and of its figure, so installing comes first.
    NpcDialogue::Install(Objects::FindByName("PlazaCourier")->GetScene());
    for (const char* name : {"PlazaCourier", "MosqueReceiver", "ClothingStand"}) {
        const Ref<SceneObject> service = Objects::FindByName(name);
        const NpcDialogue& figure =
            service->GetInChildren<AmbientCitizen>()->Require<NpcDialogue>();
        EXPECT_EQ(figure.Topic(), service->Require<NpcDialogue>().Topic()) << name;
    }
}

TEST_F(CityPopulation, PassengersHaveRoomAtEveryStopAndStation)
{
    const CityBusTraffic& fleet = *CityBusTraffic::Active();
    // Samples the cycle at steps of 1. Room 10 to the side is needed at each of them, moving or
    // not; the closer checks apply only while boarding is open.
    for (double time = 2; time < fleet.CycleSeconds(); time += 1) {
        const BusPose bus = fleet.Evaluate(time, 0);
        ExpectStand(bus.ToWorld({10, 0, 0}));
        if (!CityBusTraffic::BoardingOpen(bus))
            continue;
        // Centred 2.75 to the side and 2.5 wide, the strip spans 1.5 to 4 from the bus's middle
        // line.
        ExpectCorridor(bus.ToWorld({2.75, 0, -1}), bus.ToWorld({2.75, 0, 5}), 2.5f);
        for (const Vec3 place : {Vec3{2.3, 0, 3.2}, Vec3{2.3, 0, 4.5}, Vec3{9, 0, 9}})
            ExpectStand(bus.ToWorld(place));

        const Vec3 door = bus.ToWorld(CityBusVisual::BoardingOffset);
        // Level with the door but 4.3 out, this spot must be near enough to board from and also
        // lie under the shelter's roof.
        const Vec3 waiting = bus.ToWorld({4.3f, 0, CityBusVisual::BoardingOffset.z});
        EXPECT_LT(FlatDistance(door, waiting), PlayerRides::DoorReach);
        EXPECT_EQ(FirstHit(waiting + Vec3::Up, Vec3::Up, 3), "ShelterRoof")
            << "no shelter beside the door at " << Shown(door);
    }

    for (const MetroStation& station : MetroLine::Active()->stations) {
        ExpectStands(station.entrance, {{}, {0.6, 0, 0}, {-0.6, 0, 0}}, station.title);
        ExpectStands(station.ExitPortal(), {{}, {0.5, 0, 0}, {-0.5, 0, 0}}, station.title);
        for (const Vec2 place : {Vec2{0, -39}, Vec2{-4, 3.5}, Vec2{-4, 4.8}, Vec2{4, 4}})
            ExpectStand(station.PlatformPoint(place.x, place.y), station.title);
        ExpectCorridor(station.PlatformPoint(0, 1), station.PlatformPoint(0, 7), 10);
    }

    LoadAt({5230, -14, 2480});
    // The chunk is looked up by name and used at once, so the load at the technopark has to come
    // before it.
    const auto shuttle = Scenes::Find("Chunk_Technopark")->FindAll<CityBusTraffic>().at(0);
    for (float along = 0; along < shuttle->Length(); along += 2)
        ExpectStand(shuttle->Point(along) + Vec3{5, 0, 0}, "by the shuttle");
    for (const Ref<RobotCitizen>& robot : Objects::FindAll<RobotCitizen>()) {
        // Room is needed beside every point of the robot's route, since people may meet it
        // anywhere along its way.
        for (const Vec3 point : robot->Require<AmbientCitizen>().route)
            ExpectStands(point, {{1.2, 0, 0}, {1.5, 0, 0}}, "by a robot");
    }
}

} // namespace

} // namespace Zolvan
