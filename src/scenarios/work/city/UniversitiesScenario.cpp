/*
 * Visits five campuses in turn, checks the name, ground, walls and entrance of each, and
 * photographs three of them. The campus id ties the steps together: it gives the university's
 * name, the names of the scene objects to look for, and the ending of each check's label. After
 * the last visit the player travels to KremlinPlaza, where the markers and the public transport
 * must still be there.
 */
#include "engine/core/Text.h"
#include "game/population/places/CityDestination.h"
#include "game/population/transit/MetroLine.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/props/UniversitySite.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/city/CityScenario.h"

#include <set>

namespace Zolvan {
namespace {

// Holds campus ids and not university ids, so one campus of a university can be pictured without
// its others.
constexpr std::string_view PicturedCampuses[] = {"kfu", "kai", "kgeuV"};

/// One university has several campuses, whose ids all begin with its own.
std::string UniversityOf(const std::string& campusId)
{
    // Both "kgeu" and "kgeuV" give "kgeu", while "kfu" and "kai" come back unchanged.
    return campusId.starts_with("kgeu") ? "kgeu" : campusId;
}

std::string_view NameOf(const std::string& university)
{
    if (university == "kgeu")
        return "КГЭУ";
    // Whatever is neither "kgeu" nor "kfu" gets the last name, so a further university needs a
    // branch of its own here.
    return university == "kfu" ? "КФУ" : "КАИ";
}

/// Each of the five campuses is named, solid and can be walked up to.
class UniversitiesScenario final : public CityScenario {
    Routine Scenario() override
    {
        auto sites = Objects::FindAll<UniversitySite>();
        // Sorting by id makes the order of visits independent of the order in which the scene
        // returns its objects.
        std::ranges::sort(sites, {},
                          [](const Ref<UniversitySite>& site) { return site->campusId; });
        Check(sites.size() == 5, "FIVE_PERSISTENT_CAMPUS_TARGETS");
        // The set drops repeats, so the five campuses must come down to three distinct
        // universities.
        std::set<std::string> universities;
        for (const Ref<UniversitySite>& site : sites)
            universities.insert(UniversityOf(site->campusId));
        Check(universities.size() == 3, "THREE_UNIVERSITIES");

        for (const Ref<UniversitySite>& site : sites) {
            co_await Inspect(site);
            if (std::ranges::count(PicturedCampuses, site->campusId) > 0)
                co_await TakePicture(site);
        }

        co_await Travel(KremlinPlaza);
        Check(Objects::FindAll<UniversitySite>().size() == 5, "CAMPUS_MARKERS_SURVIVE_UNLOAD");
        Check(TransportRuns() && MetroLine::Active()->stations.size() == 11,
              "EXISTING_PUBLIC_TRANSPORT_RETAINED");
        co_await Leave(2);
    }

    // The handle is taken by value, so the coroutine keeps its own copy across every wait.
    Routine Inspect(Ref<UniversitySite> site)
    {
        const std::string id = site->campusId;
        Check(Text::Contains(site->Require<CityDestination>().title, NameOf(UniversityOf(id))),
              "REAL_CAMPUS_NAME_" + id);
        co_await Travel(site->Approach());
        const Ref<DetailGroup> building = OnlyNamed<DetailGroup>("University_" + id);
        Check(building->LevelCount() == 3, "CAMPUS_LODS_" + id);
        CheckStandsAt(site->Approach(), "CAMPUS_ACCESSIBLE_" + id, "CAMPUS_DRY_" + id);
        // The ray starts 1.2 metres in front of the facade and 1.4 above it, and runs back towards
        // the building.
        Check(CastAtWorld(site->facade + site->forward * 1.2f + Vec3::Up * 1.4f, -site->forward, 5),
              "CAMPUS_WALL_COLLISION_" + id);
        co_await CheckGroundAtLowDetail({building}, "LOW_LOD_KEEPS_GROUND_" + id);

        // Thirty moves of 0.035 come to 1.05 metres, of which more than 0.6 must lead towards the
        // door.
        const Vec3 walked = co_await Nudge(site->forward * -0.035f, 30);
        Check(Dot(walked, -site->forward) > 0.6f, "CAMPUS_CAN_WALK_TO_DOOR_" + id);
        Check(AllNamed<MeshRenderer>("Growth_" + id + "Detail").empty(),
              "NO_DUPLICATE_SHELL_" + id);
    }

    Routine TakePicture(Ref<UniversitySite> site)
    {
        Daylight();
        co_await Seconds(0.5);
        const Vec3 target = site->facade + Vec3::Up * 6;
        // InOpenAir gets this point, five metres out from the facade, so that the portico does not
        // count as an obstacle between the building and the camera.
        const Vec3 pastPortico = target + site->forward * 5;
        // The eye stands 24 metres out, 9 to the side along the facade and 3 up. The cross product
        // turns with the building, so each campus is seen from the same angle.
        const Vec3 eye =
            site->facade + site->forward * 24 + Cross(Vec3::Up, site->forward) * 9 + Vec3::Up * 3;
        co_await PresentationShot("university-" + site->campusId, InOpenAir(pastPortico, eye),
                                  target);
        WorldClimate::Active()->ClearPreview();
    }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddUniversities(SceneObject& object)
{
    return object.Add<UniversitiesScenario>();
}

} // namespace Zolvan
