/*
 * Tours a pedestrian street as one client: loads its chunks one after another, walks its
 * crossings, and checks its residents, tower, signs, clocks and fountains. The order matters,
 * because the clock check relies on the hour and the place that the sightseeing leaves behind, and
 * the fountain check then changes season and hour. At the end the player goes far away, to show
 * that the street unloads while its destinations stay in the journal.
 */
#include "engine/core/Text.h"
#include "engine/render/WorldText.h"
#include "engine/ui/text/Font.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/places/WalkRoutes.h"
#include "game/world/props/CityClockHands.h"
#include "game/world/props/SeasonalFountain.h"
#include "hud/journal/QuestJournal.h"
#include "scenarios/world/CityTour.h"

namespace Zolvan {
namespace {

constexpr Vec3 Crossings[] = {{323.84, -13.9, -578.99},
                              {586.35, -13.9, -797.63},
                              {720.57, -13.9, -916.75},
                              {960.49, -13.9, -1130.75}};
constexpr float ClockHour = 14.5f;
// An hour hand turns 30 degrees an hour, clockwise being negative. At 14.5 that makes -435, the
// same direction as -75: halfway between two and three.
constexpr float DegreesPerHour = -30;

/// The pedestrian street: its crossings, its tower, clocks and fountains, and that it all unloads.
class BaumanaSmokeTest final : public CityTour {
    Routine Script() override
    {
        travel = {.requestLabel = "TRAVEL_REQUEST",
                  .seconds = 25,
                  .settleSeconds = 0.5,
                  .arrivalLabel = "ARRIVED_ON_GROUND"};
        shot = {.path = "Logs/Baumana/{}.png",
                .phoneFile = "baumana-{}.png",
                .leadSeconds = 0.5,
                .settleSeconds = 0.8};
        ConnectAsClient();
        co_await EnterWorld("AUTHENTICATED_WORLD", 55);
        // Read before the first trip, so the journal must name these places from afar.
        const std::string listing = co_await ReadJournal();
        Check(Text::Contains(listing, "Фонарная") && Text::Contains(listing, "Площадь встреч"),
              "DESTINATIONS_VISIBLE_FROM_KREMLIN");

        for (const WorldChunkDefinition& chunk : ChunksNamed("Chunk_Baumana_")) {
            co_await Travel(chunk.safePoint);
            Check(ChunkLoaded(chunk.id), "LOADED_" + chunk.id);
            Check(Objects::FindAll<BaumanaRoute>().size() > 1, "WALK_LANES_PRESENT");
            Check(!AllBeginning<AmbientCitizen>("BaumanaWalker").empty(), "RESIDENTS_PRESENT");
        }
        for (const Vec3 crossing : Crossings)
            co_await Cross(crossing);
        co_await SeeTheSights();
        CheckSignsAndClocks();
        co_await CheckFountains();

        co_await Travel(Plaza);
        // The clock check below has to wait for this: while the chunk is loaded, its clocks are
        // rightly there.
        co_await Until([] { return ChunkUnloaded("Chunk_Baumana_2"); }, "DISTANT_CHUNK_UNLOAD", 20);
        Check(!Objects::FindFirst<CityClockHands>(), "NO_ORPHAN_CLOCKS");
        Check(Text::Contains(co_await ReadJournal(), "Площадь встреч"),
              "DESTINATIONS_SURVIVE_UNLOAD");
    }

    // Walks the link that starts nearest to the crossing, from its first point to its last.
    Routine Cross(Vec3 crossing)
    {
        co_await Travel(crossing);
        const auto links = AllBeginning<BaumanaRoute>("Link_");
        // `std::ranges::min` needs at least one element, so an empty list has to be caught before
        // it.
        CheckQuietly(!links.empty(), "no link at the crossing");
        const Ref<BaumanaRoute> link = std::ranges::min(links, {}, [crossing](const auto& each) {
            return Distance(each->points.at(0), crossing);
        });

        WalkStyle style = Brisk(22);
        // The link's name is joined in here, while the "{}" stays in the text as a placeholder to
        // be filled in later.
        style.blockedFormat = "Crossing traversal stuck: " + link->Name() + " {}";
        // The first point is left out, as the player already stands near it. `begin() + 1` is
        // valid because `at(0)` above would have thrown on a link without points.
        co_await Walk(std::vector(link->points.begin() + 1, link->points.end()), style);
        Check(Distance(player->Position(), link->points.back()) < 1, "WALKED_" + link->Name());
    }

    Routine SeeTheSights()
    {
        // This hour stays in force after the method ends, and CheckSignsAndClocks compares the
        // hands with it.
        Daylight(ClockHour);
        Climate().SetPreviewDay(Saturday);
        co_await Travel({618, -13.9, -820});
        co_await FramedShot("promenade", {615, -11, -815}, {678, -11, -883});

        co_await Travel({935, -13.9, -1115});
        Check(Objects::FindByName("EpiphanyBellTower"), "BELL_TOWER_PRESENT");
        co_await FramedShot("tower", {943, -9, -1125}, {893.96, 16, -1092.95});

        co_await Travel({1035, -13.9, -1195});
        // Also keeps the later loop over the clocks from passing on an empty list.
        Check(Objects::FindAll<CityClockHands>().size() == 4, "FOUR_CLOCK_FACES");
        co_await SquareShot("tukay");
    }

    void CheckSignsAndClocks()
    {
        Font& signFont = AllBeginning<WorldText>("BaumanaLabel").at(0)->ActiveFont();
        Font& hudFont = Own<QuestJournal>().listing->ActiveFont();
        // Different font objects could still share one atlas, so both are compared.
        Check(&signFont != &hudFont && signFont.Atlas() != hudFont.Atlas(),
              "SIGNS_HAVE_SEPARATE_FONT_ATLAS");

        const Quat due = Quat::Euler(0, 0, ClockHour * DegreesPerHour);
        for (const Ref<CityClockHands>& clock : Objects::FindAll<CityClockHands>()) {
            // Brings the hands to the previewed hour at once, without waiting for the clock's own
            // update.
            clock->Refresh(WorldClimate::Active());
            Check(Angle(clock->hour->LocalRotation(), due) < 0.1f, "ZEVUD_CLOCK_TIME");
        }
    }

    // Looks at the same fountains in winter and then in summer. The 1.2 seconds give them time to
    // react before each check.
    Routine CheckFountains()
    {
        Climate().SetPreview(WorldSeason::Winter, WorldWeather::Snow, 12);
        co_await CheckAfter(
            1.2, [] { return FountainsAre(false); }, "WINTER_FOUNTAINS_OFF");
        Daylight(22);
        co_await CheckAfter(
            1.2, [] { return FountainsAre(true); }, "SUMMER_FOUNTAINS_ON");
        co_await SquareShot("night");
    }

    // True when every fountain is in the given state. FountainsAre(false) therefore means that all
    // are off, which is more than the opposite of FountainsAre(true).
    static bool FountainsAre(bool playing)
    {
        return Every(Objects::FindAll<SeasonalFountain>(),
                     [playing](const auto& each) { return each.jets->Enabled() == playing; });
    }

    // One viewpoint for the day and the night picture, so that the two can be compared.
    Routine SquareShot(std::string name)
    {
        return FramedShot(std::move(name), {1064, -11, -1225}, {1025, -10, -1182});
    }
};

// Registers the test at program start, through the initialiser.
const bool registered = SmokeRegistry::Add<BaumanaSmokeTest>({
    .flag = "-zolvan-baumana-smoke",
    .objectName = "BaumanaSmoke",
    .word = "BAUMANA",
    .deadline = 240,
});

} // namespace
} // namespace Zolvan
