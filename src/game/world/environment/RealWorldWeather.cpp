/*
 * Shares one replicated snapshot of time and weather, which the server fills and the getters read.
 * When the server starts, it reads the cache, publishes, and then runs the polling routine. An
 * accepted answer replaces `latest`, goes out in the snapshot and is written to the cache. Between
 * publications the shared time runs on by the network clock.
 */
#include "game/world/environment/RealWorldWeather.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/RecordJson.h"
#include "engine/net/NetworkClock.h"
#include "engine/os/HttpRequest.h"
#include "game/world/environment/Forecast.h"
#include "game/world/environment/MoscowTime.h"

namespace Zolvan {
namespace {

constexpr std::string_view CacheFile = "zevud-weather.json";
constexpr double RepublishSeconds = 20;
constexpr double RequestSeconds = 12;
constexpr double PollSeconds = 600;
constexpr double PollWithoutDataSeconds = 60;

Ref<RealWorldWeather> active;

} // namespace

Ref<RealWorldWeather> RealWorldWeather::Active()
{
    return active;
}

double RealWorldWeather::SharedUtcNow()
{
    return active ? active->UtcNow() : Clock::Utc();
}

bool RealWorldWeather::ClockReady() const
{
    return IsSpawned() && Snapshot().utcMs > 0;
}

double RealWorldWeather::UtcNow() const
{
    if (!ClockReady())
        return Clock::Utc();
    // The snapshot's time is carried on by the network seconds since it was taken: `utcMs` 5000
    // with `serverTime` 10 reads 7 when the network clock shows 12. The lower bound of 0 keeps a
    // network clock that lags behind `serverTime` from turning the time back.
    return Snapshot().utcMs / 1000.0 + std::max(0.0, NetworkClock::Now() - Snapshot().serverTime);
}

DateTime RealWorldWeather::LocalNow() const
{
    return MoscowTime::FromUnix(UtcNow());
}

bool RealWorldWeather::Fresh() const
{
    // Age is measured by the shared clock, so a device with a wrong clock still judges it as the
    // server does.
    return ClockReady() && HasLastWeather() &&
           Forecast::IsFresh(Snapshot().weatherUnix, Math::ToInt64(UtcNow()));
}

std::string_view RealWorldWeather::Description() const
{
    if (Fresh())
        return Forecast::Describe(Snapshot().code);
    return HasLastWeather() ? "Погода: данные устарели" : "Погода: нет данных";
}

ClimateState RealWorldWeather::Climate() const
{
    return Forecast::Climate(Snapshot(), Fresh(), LocalNow());
}

float RealWorldWeather::SolarAngle(float hour) const
{
    return Forecast::SolarAngle(Snapshot(), LocalNow(), hour);
}

void RealWorldWeather::OnEnabled()
{
    active = this;
}

void RealWorldWeather::OnFrame()
{
    if (IsServer() && nextClock.Ready())
        Publish();
}

void RealWorldWeather::OnServerStarted()
{
    ReadCache();
    Publish();
    polling = Run(Poll());
}

void RealWorldWeather::ReadCache()
{
    const std::string path = Files::DataPath(CacheFile);
    if (!Files::Exists(path))
        return;

    const auto cached = Forecast::ParseCache(Files::Read(path).value_or(""));
    // A cache that parses but is too old is dropped without a warning, and `latest` then stays
    // without weather until a request succeeds.
    if (!cached)
        Log::Warning("Weather cache unavailable; requesting fresh data.");
    else if (cached->available && Forecast::IsFresh(cached->weatherUnix, Clock::UnixSeconds()))
        latest = *cached;
}

void RealWorldWeather::Publish()
{
    // Both clocks are read together because `UtcNow` adds the progress of one to the other. The
    // weather fields go out as they are.
    latest.utcMs = Clock::UnixMilliseconds();
    latest.serverTime = NetworkClock::Now();
    snapshot.Set(latest);
    nextClock.Start(RepublishSeconds);
}

void RealWorldWeather::Accept(const RealWeatherSnapshot& weather)
{
    latest = weather;
    // This also stamps the clocks into `latest` before it is written. A failed write costs only
    // the cache, as the snapshot is already out.
    Publish();
    if (!Files::Replace(Files::DataPath(CacheFile), RecordJson::Write(latest)))
        Log::Warning("Weather cache write unavailable.");
    Log::Info("ZOLVAN_REAL_WEATHER_UPDATED unix={} code={}", latest.weatherUnix, latest.code);
}

Routine RealWorldWeather::Poll()
{
    for (;;) {
        // Declared outside the block so that the result outlives the request, which ends with the
        // block and is not held through the long wait below.
        std::optional<RealWeatherSnapshot> weather;
        {
            HttpRequest request({.url = Forecast::Url(), .timeoutSeconds = RequestSeconds});
            while (!request.Poll())
                co_await NextFrame();
            if (request.Succeeded())
                weather = Forecast::TryParse(request.Body(), Clock::UnixSeconds());
        }

        if (weather)
            Accept(*weather);
        else
            Log::Warning("ZOLVAN_REAL_WEATHER_UNAVAILABLE: keeping last known data with freshness "
                         "indicator.");
        // Weather in hand, even from the cache, makes the next request wait ten minutes; with none
        // it is one minute.
        co_await RealSeconds(latest.available ? PollSeconds : PollWithoutDataSeconds);
    }
}

} // namespace Zolvan
