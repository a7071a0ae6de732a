/*
 * Visits three places and tests the size, schedule, movement and visibility of the crowd at each
 * one. Watch first fixes the evening hour, and CompareEvenings counts a Wednesday against a
 * Saturday at that same hour. The Saturday preview then stays in force for the walking, detail and
 * distance checks, until Watch moves on to the small hours. Script clears the preview only after
 * the last visit.
 */
#include "engine/render/DetailGroup.h"
#include "scenarios/world/CityTour.h"
#include "scenarios/world/Residents.h"

namespace Zolvan {
namespace {

// The number of citizens is matched exactly, so adding or removing people in a district means
// changing its row.
struct Visit {
    const char* label;
    Vec3 point;
    const char* district;
    size_t citizens;
    bool hasMusician = false;
};
// The first two rows name the same district at points far apart, so its distance rule is tested
// from two sides.
constexpr Visit Visits[] = {{"kremlin", {38, 0, -88}, "LivingDistrict", 64},
                            {"river", {420, -14, 532}, "LivingDistrict", 64},
                            {"street", {275, -14, -430}, "ProfsoyuznayaLife0", 29, true}};

constexpr float HiddenBeyond = 145;

/// Three crowds keep to the calendar, move, and show only near the player.
class CrowdSmokeTest final : public CityTour {
    Routine Script() override
    {
        travel = {.requestLabel = "{}", .readyLabel = "", .settleSeconds = 1};
        shot = {.phoneFile = "crowd-{}.png", .settleSeconds = 0.7};
        ConnectAsClient();
        co_await EnterWorld();
        for (const Visit& visit : Visits)
            co_await Watch(visit);

        Climate().ClearPreview();
        co_await Leave(0.5);
    }

    Routine Watch(Visit visit)
    {
        co_await Travel(visit.point, "VISIT_DISTRICT");
        const Residents crowd(visit.district);
        Check(crowd.All().size() == visit.citizens,
              fmt::format("INCREASED_POPULATION_{}", visit.district));
        // Moves up to the start of the musician's route, which makes that the place from which
        // distances are judged in the later checks.
        if (visit.hasMusician)
            co_await Travel(
                crowd.Musician()->route.at(0) + Vec3::Forward * 4,
                {.requestLabel = "MUSIC_CORNER", .readyLabel = "", .settleSeconds = 0.5});

        co_await CompareEvenings(crowd);
        // Needs at least one walker who is shown, since at(0) fails on an empty list. Hidden
        // walkers are filtered out first.
        co_await UntilMoved(Where(crowd.Doing(AmbientActivity::Walk), Residents::IsShown).at(0),
                            0.3f, "WALKERS_MOVE", 3);
        Check(Every(crowd.All(),
                    [](const auto& each) { return !AllBelow<DetailGroup>(each.visual).empty(); }),
              "SHARED_MESH_LODS");
        // Works in one direction only: someone shown at 146 fails, while someone hidden at 20 does
        // not.
        Check(Every(crowd.Shown(),
                    [this](const AmbientCitizen& each) {
                        return Distance(each.Position(), player->Position()) <= HiddenBeyond;
                    }),
              "DISTANT_PEOPLE_HIDDEN");

        const Vec3 centre = MiddleOf(crowd.Shown());
        co_await PhoneShot(visit.label, centre + Vec3{-12, 5, -18}, centre + Vec3::Up);

        // At three in the morning only residents with the Always schedule may remain visible.
        Daylight(3);
        co_await Seconds(0.3);
        Check(Every(crowd.Shown(),
                    [](const auto& each) { return each.schedule == ResidentSchedule::Always; }),
              "NIGHT_QUIETER");
    }

    // The hour stays at 19 for both counts, so the day is the only thing that changes. Equal
    // numbers pass: after 40 on Wednesday, 40 on Saturday is enough and 39 is not. The waits give
    // the crowd time to follow each new day.
    Routine CompareEvenings(Residents crowd)
    {
        Daylight(19);
        Climate().SetPreviewDay(Wednesday);
        co_await Seconds(0.5);
        const size_t weekday = CountOnFoot(crowd);
        Check(weekday > 0, fmt::format("WEEKDAY_VISIBLE_{}", weekday));
        Check(crowd.WeekendCrowdHidden(), "WEEKDAY_SCHEDULE");

        Climate().SetPreviewDay(Saturday);
        co_await Seconds(0.5);
        const size_t weekend = CountOnFoot(crowd);
        Check(weekend >= weekday, fmt::format("WEEKEND_DENSITY_{}", weekend));
    }

    /// Scooter riders come and go between two counts.
    static size_t CountOnFoot(const Residents& crowd)
    {
        // Takes riders off the total, so 50 people shown with 3 on scooters count as 47.
        return crowd.Shown().size() -
               Where(crowd.Doing(AmbientActivity::Scooter), Residents::IsShown).size();
    }

    // The list must not be empty, because the sum is divided by its size.
    static Vec3 MiddleOf(const Residents::List& citizens)
    {
        Vec3 sum;
        for (const Ref<AmbientCitizen>& citizen : citizens)
            sum += citizen->Position();
        return sum / float(citizens.size());
    }
};

const bool registered = SmokeRegistry::Add<CrowdSmokeTest>({
    .flag = "-zolvan-crowd-smoke",
    .objectName = "CrowdSmoke",
    .word = "CROWD",
    .deadline = 180,
});

} // namespace
} // namespace Zolvan
