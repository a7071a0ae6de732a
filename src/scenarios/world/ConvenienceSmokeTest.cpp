/*
 * Walks one client through clock, forecast, journal, street lamps and car lights, in an order
 * where later steps lean on earlier ones. Script fetches the weather and journal references after
 * entering the world, and TakeCar sets the car that the driving and lighting steps use. In phone
 * mode the routines write a request with Mark and poll for its effect, while otherwise they call
 * the game or hold the controls themselves. Real time is checked before any preview is set and
 * once more after the last one is cleared.
 */
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiCanvas.h"
#include "engine/ui/UiScrollView.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleHUD.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehicleLighting.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/world/environment/RealWorldWeather.h"
#include "game/world/environment/StreetLighting.h"
#include "hud/journal/QuestJournal.h"
#include "scenarios/world/CityTour.h"

namespace Zolvan {
namespace {

constexpr Vec3 OnTheRoad{0, 0.15, -170};
constexpr const char* QuestKinds[] = {"Доставка", "МЧС", "Полиция", "Бандит", "Врач"};
// In hours, so the allowed difference is 72 seconds.
constexpr float HourTolerance = 0.02f;

constexpr int ClearSky = 0;
constexpr int FreezingRain = 66;
constexpr int HeavySnow = 75;
constexpr int NoSuchWeather = 999;

// Builds the smallest reply the parser tests need, varying only the time stamp and the weather
// code. The doubled braces are format escapes and come out as single ones.
std::string ForecastReply(int64_t stamp, int code)
{
    return fmt::format(R"({{"current":{{"time":{},"temperature_2m":-2,"weather_code":{},)"
                       R"("cloud_cover":95,"snow_depth":0.1}}}})",
                       stamp, code);
}

// Leaves out two-wheelers and service vehicles, since the later steps expect a car with two
// headlight beams that a player may simply enter.
bool IsOrdinaryCar(const NetworkVehicle& vehicle)
{
    return !vehicle.Physics()->twoWheeler && !vehicle.Get<ServiceVehicle>();
}

/// The comforts of the first minutes: real time and weather, the journal, lamps and a car's lights.
/// On a phone the runner presses real keys for it.
class ConvenienceSmokeTest final : public CityTour {
    Routine Script() override
    {
        travel = {.readyLabel = "GROUND_READY", .seconds = 20, .settleSeconds = 0.8};
        shot = {.phoneFile = "convenience-{}.png", .settleSeconds = 0.8};
        ConnectAsClient();
        co_await EnterWorld("WORLD_READY", 50);
        live = RealWorldWeather::Active();
        journal = Own<QuestJournal>();

        co_await CheckRealTime();
        CheckForecastParser();
        co_await CheckAfter(
            0, [this] { return HeaderShowsDate(); }, "DATE_IN_HEADER");
        co_await Capture("live");

        co_await Travel(OnTheRoad);
        if (PhoneMode())
            co_await WalkAndLookByKeys();
        co_await UseJournal();

        Climate().SetPreview(WorldSeason::Autumn, WorldWeather::Sun, 23);
        // There must be at least 20 lamp positions but no more than 8 burning lights, which shows
        // that a few real lights are shared among many posts.
        co_await CheckAfter(
            1, [] { return Lamps().AnchorCount() >= 20 && LampsLit(1, 8); },
            "ROAD_LIGHT_POOL_AT_NIGHT");
        co_await PhoneShot("road-night", {1, 3, -150}, {0, 0, -205});
        co_await TakeCar();
        co_await DriveAndStop();
        co_await OpenJournalInCar();
        co_await PhoneShot("headlights", car->Object().PointToWorld({-4, 2.3, 6}),
                           car->Position() + Vec3::Up * 0.6f);
        co_await ExitVehicle(car, "EXIT_CAR", 6);

        // Noon must put out every lamp that the night preview lit; equal bounds of zero allow no
        // light at all.
        Daylight(12);
        co_await CheckAfter(
            0.6, [] { return LampsLit(0, 0); }, "ROAD_LIGHTS_OFF_BY_DAY");
        Climate().ClearPreview();
        co_await Seconds(0.3);
        // Wrapping at 24 keeps the comparison right across midnight: 0.01 against 23.99 differs by
        // 0.02, not by almost a day.
        const double hoursApart =
            std::remainder(Climate().Current().hour - live->LocalNow().HourOfDay(), 24);
        Check(!Climate().PreviewActive() && std::abs(hoursApart) < HourTolerance,
              "BACK_TO_REAL_TIME");
        co_await Leave(0.6);
    }

    Routine CheckRealTime()
    {
        // The reference may still be empty here, so it is tested on each poll before the clock is
        // asked.
        co_await Until([this] { return live && live->ClockReady(); }, "REAL_CLOCK_READY", 10);
        Check(std::abs(live->UtcNow() - Clock::Utc()) < 4, "SERVER_CLOCK_MATCHES_UTC");
        co_await Until([this] { return live->Fresh(); }, "LIVE_ZEVUD_WEATHER", 25);
        Check(CalendarShows(live->LocalNow(), HourTolerance), "REAL_WEEKDAY_AND_HOUR");
        Check(Climate().Current().season == RealWorldWeather::Season(live->LocalNow()),
              "REAL_SEASON");

        // Measures the rate of the clock, not its value. Two real seconds must advance it by
        // between 1.8 and 3, so a clock running at an accelerated game pace fails even if it
        // started out right.
        const double start = live->UtcNow();
        co_await RealSeconds(2);
        const double passed = live->UtcNow() - start;
        Check(passed > 1.8 && passed < 3, "REAL_TIME_RATE");
        // A fixed date tests the season rule itself, whatever day the scenario runs on.
        Check(RealWorldWeather::Season({.year = 2026, .month = 5, .day = 25, .hour = 12}) ==
                  WorldSeason::Spring,
              "DATE_25_05_2026");
    }

    void CheckForecastParser()
    {
        // Read once and used both for the stamps and as the parser's reference, so a second
        // ticking over between calls cannot change the age of a reply.
        const auto now = Clock::UnixSeconds();
        const auto parse = [now](std::string text) {
            return RealWorldWeather::TryParse(text, now);
        };
        const auto snow = parse(ForecastReply(now, HeavySnow));
        Check(snow && snow->code == HeavySnow, "SNOW_MAPPING");
        Check(parse(ForecastReply(now, FreezingRain)), "FREEZING_RAIN_MAPPING");
        // Each bad reply has its own flaw: the first has a usable code but is three hours old, the
        // second has no data, and the third is fresh with an unknown code.
        Check(!parse(ForecastReply(now - 3 * 3600, ClearSky)) && !parse("{}") &&
                  !parse(ForecastReply(now, NoSuchWeather)),
              "STALE_AND_BAD_WEATHER_REJECTED");
    }

    // The date alone is not enough: two fixed phrases must also be absent from the header. It is
    // called while no preview is active, so the text is compared with the live local date.
    bool HeaderShowsDate() const
    {
        const std::string& header =
            Objects::FindByName("ClimateHUD")->GetInChildren<UiText>()->text;
        return Text::Contains(header, live->LocalNow().DateText(' ')) &&
               !Text::Contains(header, "Осень") &&
               !Text::Contains(header, "Городское пространство 378");
    }

    Routine WalkAndLookByKeys()
    {
        // Taken before the request goes out, so movement is measured from where the player stood
        // before any key was pressed.
        const Vec3 start = player->Position();
        Mark("INPUT walk");
        co_await Until([&] { return Distance(player->Position(), start) > 0.8f; },
                       "HARDWARE_W_MOVES_PLAYER", 12);
        co_await Seconds(2);

        const Quat view = player->localCamera->Rotation();
        Mark("INPUT camera");
        co_await Until([&] { return Angle(view, player->localCamera->Rotation()) > 12; },
                       "HARDWARE_ARROW_ROTATES_CAMERA", 12);
        co_await Seconds(2);
    }

    Routine UseJournal()
    {
        Check(OnScreen(journal->openButton), "JOURNAL_BUTTON_ON_SCREEN");
        co_await OpenJournal("INPUT journal", "HARDWARE_K_OPENS_JOURNAL", 10);
        co_await Seconds(0.8);
        const auto listed = [this](auto kind) { return Text::Contains(journal->Listing(), kind); };
        Check(journal->EntryCount() >= 12 && std::ranges::all_of(QuestKinds, listed),
              "ALL_QUESTS_IN_JOURNAL");

        // Taken 0.8 seconds after the journal opened, so the end of an earlier step is not
        // mistaken for movement. In phone mode the runner then has three seconds to try to move
        // the player; otherwise CanUseActions carries the check.
        const Vec3 stood = player->Position();
        if (PhoneMode()) {
            Mark("INPUT modal");
            co_await Seconds(3);
        }
        Check(Distance(player->Position(), stood) < 0.15f && !player->CanUseActions(),
              "JOURNAL_BLOCKS_MOVEMENT");
        co_await Capture("journal");
        // Scrolling by the full range shows the end of the list, which the first capture may cut
        // off.
        journal->scroll->ScrollTo(journal->scroll->Range());
        co_await Capture("journal-list");

        // Moves to another entry before tracking it. Tracking is expected to close the journal by
        // itself and hand control back, so there is no Close call here.
        journal->nextButton->Click();
        journal->trackButton->Click();
        Check(!journal->IsOpen() && journal->Tracked() && player->CanUseActions(),
              "TRACK_QUEST_AND_RESUME");
    }

    Routine TakeCar()
    {
        // Nearest is measured from the player, who must already be on the road for this to pick a
        // car there.
        car = Nearest(Where(Objects::FindAll<NetworkVehicle>(), IsOrdinaryCar), player->Position());
        // The offset is in the car's own space, so the player ends up beside the same door
        // whichever way the car is parked.
        co_await Travel(car->Object().PointToWorld({-1.8, 0.1, 0.1}));
        co_await EnterVehicle(
            car, {.by = EntryBy::RawRequest, .seatedLabel = "ENTER_CAR", .seconds = 6});
        co_await Until([this] { return Lights().HeadlightsOn() && Lights().ActiveBeams() == 2; },
                       "WORKING_HEADLIGHTS", 6);
    }

    Routine DriveAndStop()
    {
        // Both branches must end with a moving car, because the braking check below means nothing
        // for one at rest. On a phone the car must also have covered some ground, so a jolt in
        // speed alone does not pass for driving.
        if (PhoneMode()) {
            const Vec3 start = car->Position();
            Mark("INPUT drive");
            co_await Until(
                [&] { return SpeedOf(*car) > 3 && Distance(car->Position(), start) > 0.4f; },
                "HARDWARE_W_DRIVES_CAR", 12);
            co_await Seconds(2);
            Mark("INPUT brake");
            co_await Until([this] { return Lights().BrakeLightsOn(); }, "HARDWARE_S_BRAKE_LIGHTS",
                           10);
        } else {
            HoldControls({.Throttle = 1});
            co_await Until([this] { return SpeedOf(*car) > 3; }, "CAR_ACCELERATES", 8);
        }
        // Both branches continue here with the brake held by the script. The lights must still be
        // on once the speed is under 0.5, so a brief flash while slowing down is not enough.
        HoldControls(VehicleInputState::Stop);
        co_await Until([this] { return SpeedOf(*car) < 0.5f && Lights().BrakeLightsOn(); },
                       "SERVER_BRAKE_LIGHTS", 10);
        co_await Seconds(0.5);
    }

    Routine OpenJournalInCar()
    {
        co_await OpenJournal("TAP " + TapPoint(journal->openButton), "TOUCH_OPENS_JOURNAL_IN_CAR",
                             12);
        // With the brake held for it, the journal would have nothing to prove.
        HoldControls({});
        co_await Seconds(0.3);
        // The script has let go of the controls by now, so a brake value above 0.5 can only be the
        // journal's doing.
        const VehicleInputController& controls = Own<VehicleInputController>();
        Check(player->ModalOpen() && controls.Current().Brake > 0.5f, "JOURNAL_STOPS_CAR");
        Check(!controls.HUD()->Require<UiCanvas>().Enabled() &&
                  journal->Require<UiCanvas>().overrideSorting,
              "JOURNAL_ABOVE_VEHICLE_UI");
        // The scripted brake comes back before the journal closes, so the car is held throughout
        // the change.
        HoldControls(VehicleInputState::Stop);
        co_await Capture("journal-car");
        journal->Close();
    }

    /// A phone asks the runner to do it.
    Routine OpenJournal(std::string request, std::string label, double seconds)
    {
        // Toggle would close a journal that is already open, so callers must start with it closed.
        // The label and the time limit matter only in phone mode.
        if (!PhoneMode())
            co_return journal->Toggle();
        Mark(request);
        co_await Until([this] { return journal->IsOpen(); }, label, seconds);
    }

    Routine Capture(std::string name)
    {
        if (PhoneMode())
            co_await Shot(name);
    }

    static StreetLighting& Lamps() { return Climate().Require<StreetLighting>(); }

    // Both bounds are inclusive: (1, 8) asks for at least one light and at most eight, and (0, 0)
    // for complete darkness.
    static bool LampsLit(int fewest, int most)
    {
        return Lamps().ActiveLights() >= fewest && Lamps().ActiveLights() <= most;
    }

    // Usable only after TakeCar has chosen a car.
    const VehicleLighting& Lights() const { return car->Require<VehicleLighting>(); }

    Ref<RealWorldWeather> live;
    Ref<QuestJournal> journal;
    Ref<NetworkVehicle> car;
};

const bool registered = SmokeRegistry::Add<ConvenienceSmokeTest>({
    .flag = "-zolvan-convenience-smoke",
    .objectName = "ConvenienceSmoke",
    .word = "CONVENIENCE",
    .deadline = 250,
});

} // namespace
} // namespace Zolvan
