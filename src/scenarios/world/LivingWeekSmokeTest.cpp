/*
 * Checks that the crowd on one street follows the day and the hour, then walks from the far end of
 * the street to the palace. Script finds the musician first, because the day checks and the
 * pictures are built around him. WatchTheDays and WatchTheNights change the previewed calendar and
 * compare who is shown; the night part ends by handing the calendar back to the server. The last
 * step disconnects with a preview still set, to see that it does not outlive the session.
 */
#include "engine/audio/AudioSource.h"
#include "game/population/places/WalkRoutes.h"
#include "scenarios/world/CityTour.h"
#include "scenarios/world/Residents.h"

namespace Zolvan {
namespace {

constexpr Vec3 KremlinEnd{275, -14, -430};
constexpr Vec3 PushkinaEnd{1100, -14, -1100};
constexpr Vec3 PalaceForecourt{396, -14, 314};
const std::vector<Vec3> StreetToKremlin = {{80.858, 0, -254.66}, {81, 0, -235}, {160, 0, -130},
                                           {160, 0, -90},        {90, 0, -90},  {0, 0, -90}};

/// The street of cafés through the week, and then on foot along all of it and on to the palace.
class LivingWeekSmokeTest final : public CityTour {
    Routine Script() override
    {
        travel = {.requestLabel = "{}", .readyLabel = "", .settleSeconds = 0.5};
        walk = {.speed = 18,
                .tolerance = 0.35f,
                .longestFrame = Math::Infinity,
                .pullDown = 8,
                .lowestHeight = -20,
                .blockedFormat = "Walk blocked {} target {}"};
        shot = {.path = "week-{}.png",
                .inCaptureFolder = true,
                .leadSeconds = 0.5,
                .settleSeconds = 3,
                .line = CaptureLine::Before};
        ConnectAsClient();
        co_await EnterWorld();
        const Ref<WorldClimate> climate = WorldClimate::Active();
        co_await Seconds(1);
        // Unix time counts in UTC and Moscow is three hours ahead, so 10800 seconds are added
        // before the calendar is compared.
        constexpr int64_t MoscowOffset = 3 * 3600;
        Check(CalendarShows(DateTime::FromUnix(Clock::UnixSeconds() + MoscowOffset), 0.03f),
              "SERVER_WEEK_CLOCK");

        co_await Travel(KremlinEnd, "VISIT_PROFSOYUZNAYA");
        const Residents street("ProfsoyuznayaLife0");
        musician = street.Musician();
        co_await Travel(musician->route.at(0) + Vec3::Right * 4, "VISIT_MUSIC_CORNER");
        co_await WatchTheDays(street);
        co_await WatchTheNights(street);

        Daylight(12);
        co_await Travel(PushkinaEnd, "TRAVEL_TO_PUSHKINA_END");
        for (const int section : {2, 1, 0})
            co_await WalkSection(section);
        co_await Walk(StreetToKremlin, walk);
        Check(player->Position().y > -0.1f, "WALKED_STREET_TO_KREMLIN");
        // Starts at 1, leaving out the first point of the descent. The points are flat, so their y
        // goes into z.
        for (size_t next = 1; next < PalaceDescent.size(); ++next)
            co_await Walk({PalaceDescent[next].x, 0, PalaceDescent[next].y});
        // The forecourt is given with its height of -14, so a player at the right x and z but
        // still up at 0 would be 14 away and fail.
        Check(Distance(player->Position(), PalaceForecourt) < 2, "WALKED_KREMLIN_TO_PALACE");

        climate->ClearPreview();
        climate->SetPreviewDay(Sunday); // For the departure to end.
        ui->CancelAccountConnection();
        // The climate may be destroyed by the disconnect or merely reset, so here and in the check
        // below a null reference counts as done.
        co_await Until([&] { return !climate || !climate->Initialized(); });
        Check(!climate || !climate->CalendarPreviewActive(), "CALENDAR_RESET_ON_DISCONNECT");
    }

    Routine WatchTheDays(Residents street)
    {
        Daylight(17);
        Climate().SetPreviewDay(Wednesday);
        co_await Seconds(0.5);
        // Kept as a number now, because Shown counts afresh after the day has changed. Saturday
        // must show strictly more people at the same hour.
        const size_t weekday = street.Shown().size();
        Check(street.WeekendCrowdHidden(), "WEEKDAY_NO_WEEKEND_CROWD");
        co_await Capture("weekday");

        Climate().SetPreviewDay(Saturday);
        co_await Seconds(0.5);
        Check(street.Shown().size() > weekday && Residents::IsShown(*musician),
              "SATURDAY_MORE_PEOPLE");
        co_await CheckAfter(0.21, TurnsBy(musician->rightElbow, 1), "MUSICIAN_ANIMATES");
        Check(musician->visual->Require<AudioSource>().IsPlaying(), "LOCAL_GUITAR_AUDIO");
        co_await Capture("saturday");

        Climate().SetPreviewDay(Sunday);
        co_await Seconds(0.2);
        Check(Residents::IsShown(*musician), "SUNDAY_PROGRAMME");
    }

    Routine WatchTheNights(Residents street)
    {
        Daylight(3);
        co_await Seconds(0.2);
        Check(street.Shown().empty(), "QUIET_AT_0300");
        Daylight(23);
        Climate().SetPreviewDay(Saturday);
        co_await Seconds(0.2);
        co_await Capture("night");

        Climate().ClearPreview();
        co_await Seconds(0.2);
        Check(!Climate().CalendarPreviewActive() && !Climate().PreviewActive(),
              "RETURN_TO_SERVER_SCHEDULE");
    }

    /// Towards the Kremlin. The last three points of a section lie behind the walker already.
    Routine WalkSection(int section)
    {
        // A copy of the points, so the walk does not lean on the route object while the player
        // moves away from it.
        const std::vector<Vec3> points =
            OnlyNamed<ProfsoyuznayaRoute>(fmt::format("Chunk_Profsoyuznaya_{}", section))->points;
        // With 8 points the walk visits 4, 3, 2, 1 and 0. The signed size matters: a section of
        // three points starts at -1 and skips the loop, where an unsigned index would wrap round.
        for (auto index = std::ssize(points) - 4; index >= 0; --index)
            co_await Walk(points[index]);
        Check(player->Position().y > -15, fmt::format("WALKED_STREET_SECTION_{}", section));
        if (section == 0)
            co_return;
        // Steps off the end of this section and waits for the world to settle, since the next call
        // looks up its route by name.
        co_await Walk(points.at(0) + Vec3{-1.5, 0, 1.5});
        co_await Until(Settled);
        co_await Seconds(travel.settleSeconds);
    }

    // A plain function that hands on the routine of FramedShot, so the pose is read at the moment
    // of the call. The eye is given in the musician's own frame and turns with him.
    Routine Capture(std::string name)
    {
        const Pose pose = musician->Object().WorldPose();
        return FramedShot(std::move(name), pose.ToWorld({-5, 2.5, 9}),
                          pose.position + Vec3::Up * 1.1f);
    }

    // Set in Script before the first watch; Capture and WatchTheDays use it without a test.
    Ref<AmbientCitizen> musician;
};

const bool registered = SmokeRegistry::Add<LivingWeekSmokeTest>({
    .flag = "-zolvan-week-smoke",
    .objectName = "LivingWeekSmokeTest",
    .word = "WEEK",
    .deadline = 420,
});

} // namespace
} // namespace Zolvan
