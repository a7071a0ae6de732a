/*
 * Checks one building of the city from close by, and then what is left of it from afar. Scenario
 * fills the shared site field first, because Inspect, TakePictures and Before all read it. The
 * checks on the model run while the player stands at its approach, and those on what persists run
 * after the journey to KremlinPlaza, so the order of the steps is part of the test.
 */
#include "engine/core/Text.h"
#include "game/population/places/CityDestination.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/props/TandemSite.h"
#include "game/world/props/UniversitySite.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/city/CityScenario.h"

namespace Zolvan {
namespace {

/// The Tandem building is solid, can be walked up to, and stays on the map when it is unloaded.
class TandemScenario final : public CityScenario {
    Routine Scenario() override
    {
        site = Objects::FindOnly<TandemSite>();
        Check(Text::Contains(site->Require<CityDestination>().title, "Тандем"),
              "TANDEM_PERSISTENT_DESTINATION");
        co_await Inspect();
        co_await TakePictures();

        co_await Travel(KremlinPlaza);
        Check(Objects::FindAll<TandemSite>().size() == 1, "TANDEM_TARGET_SURVIVES_UNLOAD");
        Check(Objects::FindAll<UniversitySite>().size() == 5, "UNIVERSITY_TARGETS_RETAINED");
        Check(TransportRuns(), "PUBLIC_TRANSPORT_RETAINED");
        co_await Leave(2);
    }

    Routine Inspect()
    {
        co_await Travel(site->Approach());
        CheckStandsAt(site->Approach(), "TANDEM_ACCESSIBLE", "TANDEM_DRY");
        const Ref<DetailGroup> building = OnlyNamed<DetailGroup>("TandemLOD");
        Check(building->LevelCount() == 3, "TANDEM_THREE_LODS");
        // The ray starts two metres out from the facade and 1.5 up, and points back at it, so a
        // wall without a collider would let it through.
        Check(CastAtWorld(Before(2, {0, 1.5, 0}), -site->forward, 6), "TANDEM_WALL_COLLISION");
        co_await CheckGroundAtLowDetail({building}, "TANDEM_LOW_LOD_GROUND");

        // Ninety moves of 0.035 come to 3.15 metres towards the door. The check asks for more than
        // 2.5 of them along that direction, which leaves room for a little friction but not for an
        // obstacle.
        const Vec3 walked = co_await Nudge(site->forward * -0.035f, 90);
        Check(Dot(walked, -site->forward) > 2.5f, "TANDEM_ENTRANCE_WALKABLE");
        Check(AllNamed<MeshRenderer>("Growth_tandemDetail").empty(), "TANDEM_NO_OLD_SHELL");
    }

    Routine TakePictures()
    {
        Daylight();
        co_await Seconds(0.5);
        co_await PresentationShot("tandem-front", Before(48, {-24, 6, 0}), Before(0, {0, 7, 0}));
        co_await PresentationShot("tandem-entrance", Before(21, {8, 2.5, 0}), Before(0, {0, 6, 0}));
        // Both pictures share one climate preview, which must end before Scenario goes on to its
        // travel.
        WorldClimate::Active()->ClearPreview();
    }

    /// That many metres out from the facade, and then moved along the world's axes.
    Vec3 Before(float metres, Vec3 shift) const
    {
        // With zero metres the result is the facade point plus the shift, so Before(0, {0, 7, 0})
        // is a spot seven metres above it.
        return site->facade + site->forward * metres + shift;
    }

    Ref<TandemSite> site;
};

} // namespace

WorkSmokeTest& WorkScenarios::AddTandem(SceneObject& object)
{
    return object.Add<TandemScenario>();
}

} // namespace Zolvan
