/*
 * Walks the decks of the dams in order of their ids and probes them for gaps, water and obstacles.
 * A few points of each dam are visited in person, and from each of them the neighbouring points
 * are tested with rays and capsules, so a stretch is examined while it is loaded around the
 * player. The scenic point gets a longer stop with a walk, a low detail check and a picture.
 * Afterwards the player returns to the plaza, where dams, landmarks and transport are counted
 * again.
 */
#include "game/shared/Layers.h"
#include "game/world/WaterSurface.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/props/DamSite.h"
#include "game/world/props/TandemSite.h"
#include "game/world/props/UniversitySite.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/city/CityScenario.h"

namespace Zolvan {
namespace {

/// How far inside the deck's edge the pavement runs.
constexpr float EdgeMargin = 1.6f;
/// Points before and after each visited one that are probed from it.
constexpr int ProbedPoints = 8;

/// Both ends, the middle and the scenic point, each once.
std::vector<int> VisitedPoints(const DamSite& dam)
{
    const int count = int(dam.points.size());
    std::vector<int> visited;
    // The ends are taken four points in. With 20 points and a scenic index of 10 the candidates
    // are 3, 10, 10 and 16, and the visits are 3, 10 and 16. The scenic point is always among
    // them.
    for (const int point : {3, dam.scenicIndex, count / 2, count - 4})
        if (std::ranges::count(visited, point) == 0)
            visited.push_back(point);
    return visited;
}

/// The deck of each of the four dams is dry, whole and free of obstacles.
class DamsScenario final : public CityScenario {
    Routine Scenario() override
    {
        auto dams = Objects::FindAll<DamSite>();
        // Sorting makes the order of visits independent of the order in which the objects are
        // found.
        std::ranges::sort(dams, {}, [](const Ref<DamSite>& dam) { return dam->damId; });
        Check(dams.size() == 4, "FOUR_CROSSINGS");
        for (const Ref<DamSite>& dam : dams)
            for (const int point : VisitedPoints(*dam))
                co_await Visit(dam, point);

        co_await Travel(KremlinPlaza);
        Check(Objects::FindAll<DamSite>().size() == 4, "DAMS_TARGETS_PERSIST");
        Check(Objects::FindAll<UniversitySite>().size() == 5 &&
                  Objects::FindAll<TandemSite>().size() == 1,
              "CITY_LANDMARKS_RETAINED");
        Check(TransportRuns(), "DAMS_TRANSPORT_RETAINED");
        co_await Leave(2);
    }

    Routine Visit(Ref<DamSite> dam, int point)
    {
        // On the pavement at one edge of the deck, a quarter of a metre up so that the player does
        // not start inside the surface.
        const Vec3 spot = dam->points.at(point) + dam->Side(point) * (dam->halfWidth - EdgeMargin) +
                          Vec3::Up * 0.25f;
        co_await Travel(spot);
        CheckStandsAt(spot, fmt::format("DAM_ACCESS_{}_{}", dam->damId, point),
                      fmt::format("DAM_DRY_{}_{}", dam->damId, point));

        // The range is cut so that the first and last points of the dam are left out, and its end
        // is exclusive. Of 40 points, a visit to 3 probes 1 to 10, and a visit to 36 probes 28 to
        // 38.
        const int end = std::min(int(dam->points.size()) - 1, point + ProbedPoints);
        for (int probed = std::max(point - ProbedPoints, 1); probed < end; ++probed)
            ProbeDeck(*dam, probed);
        if (point == dam->scenicIndex)
            co_await Admire(dam, point);
    }

    void ProbeDeck(const DamSite& dam, int point)
    {
        const float pavement = dam.halfWidth - EdgeMargin;
        for (const float offset : {-pavement, -5.0f, 5.0f, pavement}) {
            const std::string place = fmt::format("{}_{}_{}", dam.damId, point, offset);
            const Vec3 above = dam.points[point] + dam.Side(point) * offset + Vec3::Up * 2;
            // From 2 m above the deck line to 1 m below it.
            const auto floor = CastAtWorld(above, Vec3::Down, 3);
            Check(floor, "DAM_FLOOR_" + place);
            // The capsule spans 0.18 to 1.8 m above the floor that was found, so low unevenness is
            // tolerated but anything at body height is not.
            Check(!Physics::AnyInCapsule(floor->point + Vec3::Up * 0.48f,
                                         floor->point + Vec3::Up * 1.5f, 0.3f,
                                         Layers::Mask(Layers::Environment)),
                  "DAM_CLEAR_" + place);
        }
    }

    Routine Admire(Ref<DamSite> dam, int point)
    {
        const std::string id = dam->damId;
        const Vec3 centre = dam->points[point];
        const Vec3 side = dam->Side(point);
        // Needs a point after the scenic one to give the direction of the road.
        const Vec3 forward = (dam->points.at(point + 1) - centre).Normalized();
        if (id == "kirov" || id == "third")
            Check(WaterSurface::Sample(centre + side * 35), "DAM_CHANNEL_WATER_" + id);

        // Ninety frames of 0.04 make 3.6 m forwards if nothing is in the way. The downward part
        // keeps the walker on the deck; falling on the spot would give only 2.25 m and fail the
        // check below.
        const Vec3 walked = co_await Nudge(forward * 0.04f + Vec3::Down * 0.025f, 90);
        Check(walked.Length() > 3, "DAM_CAN_WALK_" + id);
        co_await CheckGroundAtLowDetail(AllBeginning<DetailGroup>("DamDetails_"),
                                        "DAM_LOW_LOD_COLLISION_" + id);

        Daylight();
        co_await Seconds(0.5);
        co_await PresentationShot("dam-" + id, centre + side * 55 + Vec3::Up * 18 - forward * 65,
                                  centre + forward * 40);
        WorldClimate::Active()->ClearPreview();
    }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddDams(SceneObject& object)
{
    return object.Add<DamsScenario>();
}

} // namespace Zolvan
