#include "CityTest.h"
#include "game/population/animals/CityAnimal.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/MetroLine.h"
#include "game/world/WaterSurface.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

class CityPopulation : public CityTest {
protected:
    static void LoadNamedChunks()
    {
        for (const WorldChunkDefinition& chunk : CityManifest()->chunks) {
            if (!chunk.id.starts_with("Chunk_District_"))
                Scenes::LoadNow(chunk.id);
        }
    }

    /// Nothing steers a citizen or an animal, so its route must lie on open ground.
    static void ExpectWalkable(const std::string& name, const std::vector<Vec3>& route)
    {
        for (size_t point = 0; point < route.size(); ++point) {
            const Vec3 here = route[point];
            const Vec3 before = route[point == 0 ? 0 : point - 1];
            LoadAt(here);
            const auto ground = Physics::Raycast(here + Vec3::Up, Vec3::Down, 2, Environment);
            EXPECT_TRUE(ground && std::abs(ground->point.y - here.y) < 0.07f)
                << name << " is off the ground at " << Shown(here);
            std::vector<Ref<Collider>> obstacles;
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

TEST_F(CityPopulation, PassengersHaveRoomAtEveryStopAndStation)
{
    const auto expectStand = [](Vec3 point) {
        LoadAt(point);
        const std::optional<Vec3> stand = WorldChunkStreamer::TryStand(point);
        EXPECT_TRUE(stand && Distance(*stand, point) < 0.5f) << Shown(point);
    };
    const CityBusTraffic& fleet = *CityBusTraffic::Active();
    for (double time = 2; time < fleet.CycleSeconds(); time += 3) {
        const BusPose bus = fleet.Evaluate(time, 0);
        expectStand(bus.ToWorld({10, 0, 0}));
        if (CityBusTraffic::BoardingOpen(bus))
            expectStand(bus.ToWorld({2.3, 0, 3.8}));
    }
    for (const MetroStation& station : MetroLine::Active()->stations) {
        for (const Vec3 point : {station.entrance, station.ExitPortal(),
                                 station.PlatformPoint(0, -39), station.PlatformPoint(-4, 3.5f)})
            expectStand(point);
    }
}

} // namespace

} // namespace Zolvan
