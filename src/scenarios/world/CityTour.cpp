/*
 * Gives the city tours their shared steps: connecting, looking up chunks and destinations, reading
 * the journal and the map, taking phone pictures and waiting for things to move. Chunk questions
 * go through the live streamer and its manifest, and a name that matches no chunk raises an error,
 * so a mistyped one cannot pass for a chunk that is merely unloaded.
 */
#include "scenarios/world/CityTour.h"

#include "engine/render/Camera.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/places/CityDestination.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityMapAtlas.h"

namespace Zolvan {
namespace {

WorldChunkState StatusOf(std::string_view id)
{
    for (const ChunkScenePump::State& state : WorldChunkStreamer::Active()->Pump()->States())
        if (state.Definition.id == id)
            return state.Status;
    throw std::runtime_error(fmt::format("no such chunk: {}", id));
}

} // namespace

void CityTour::ConnectAsClient()
{
    if (!PhoneMode())
        Press("ClientButton");
}

WalkStyle CityTour::Brisk(double seconds)
{
    return {.speed = 12,
            .tolerance = 0.3f,
            .seconds = seconds,
            .secondsForAll = true,
            .longestFrame = 0.1f,
            .pullDown = 10};
}

bool CityTour::CalendarShows(const DateTime& date, float hourTolerance)
{
    const CalendarState calendar = Climate().Calendar();
    // The calendar counts from Monday as 0, the date from Sunday as 0. Sunday gives (0 + 6) % 7 =
    // 6 and Wednesday (3 + 6) % 7 = 2, as in Weekday.
    return calendar.day == (date.DayOfWeek() + 6) % 7 &&
           std::abs(calendar.hour - date.HourOfDay()) < hourTolerance;
}

std::vector<WorldChunkDefinition> CityTour::ChunksNamed(std::string_view prefix)
{
    std::vector<WorldChunkDefinition> chunks;
    std::ranges::copy_if(Stream().manifest->chunks, std::back_inserter(chunks),
                         [prefix](const auto& chunk) { return chunk.id.starts_with(prefix); });
    // Callers loop over the result, and an empty list would let their checks pass without testing
    // anything.
    if (chunks.empty())
        throw std::runtime_error(fmt::format("no chunk begins with {}", prefix));
    return chunks;
}

bool CityTour::ChunkLoaded(std::string_view id)
{
    return StatusOf(id) == WorldChunkState::Loaded;
}

bool CityTour::ChunkUnloaded(std::string_view id)
{
    return StatusOf(id) == WorldChunkState::Unloaded;
}

Vec3 CityTour::Destination(std::string_view name)
{
    return OnlyNamed<CityDestination>(name)->Position();
}

bool CityTour::MapMarks(std::string_view title) const
{
    return std::ranges::count(Map().Places(), title, &CityMapPlace::title) > 0;
}

// No point at all counts as a different place.
bool CityTour::SamePlace(std::optional<Vec2> point, Vec2 place)
{
    return point && Distance(*point, place) < 0.1f;
}

Task<std::string> CityTour::ReadJournal()
{
    Own<QuestJournal>().Toggle();
    co_await Seconds(0.6);
    // Copied before the journal closes, and after a pause that gives the list time to fill.
    const std::string listing = Own<QuestJournal>().Listing();
    Own<QuestJournal>().Close();
    co_return listing;
}

// On other runs the coroutine ends without waiting, so callers need no test of their own.
Routine CityTour::PhoneShot(std::string name, Vec3 eye, Vec3 target)
{
    if (PhoneMode())
        co_await FramedShot(name, eye, target);
}

Routine CityTour::PhoneMapShot(Vec3 target)
{
    Map().Open();
    // Fitted after opening and before the picture. Outside a phone run the map is still opened,
    // fitted and closed.
    Map().FitCity();
    co_await PhoneShot("map", player->localCamera->Position(), target);
    Map().Close();
}

SmokeScript::Condition CityTour::TurnsBy(Ref<SceneObject> joint, float degrees)
{
    // The starting rotation is stored when the condition is made, so make it before the movement
    // begins. The joint is held by value because the condition outlives this call.
    return [joint, degrees, start = joint->LocalRotation()] {
        return Angle(start, joint->LocalRotation()) > degrees;
    };
}

Routine CityTour::UntilMoved(Ref<AmbientCitizen> citizen, float metres, std::string label,
                             double seconds)
{
    const Vec3 start = citizen->Position();
    // With a pause of 3 and 10 seconds allowed, the limit is 13.
    co_await Until([&] { return Distance(citizen->Position(), start) > metres; }, label,
                   citizen->pause + seconds);
}

} // namespace Zolvan
