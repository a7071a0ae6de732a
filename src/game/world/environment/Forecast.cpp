/*
 * Turns a weather service's reply or a cached snapshot into checked weather, and that into a
 * season, a climate and an angle of the sun. Both parsers share one plausibility test, but only a
 * live reply is also tested for age, so Climate has to be told whether its snapshot is fresh. One
 * table of codes supplies the captions, the kinds of weather and the test of a valid code. Where
 * the weather is stale or the day's sun times are absent, defaults and the day of the year take
 * their place.
 */
#include "game/world/environment/Forecast.h"

#include "engine/core/Environment.h"
#include "engine/core/RecordJson.h"
#include "game/world/environment/ClimateCycle.h"
#include "game/world/environment/MoscowTime.h"

#include <algorithm>

namespace Zolvan::Forecast {
namespace {

constexpr std::string_view PublicService = "https://api.open-meteo.com";
// The time format matters: the parser reads the weather's time, sunrise and sunset as integers of
// Unix seconds.
constexpr std::string_view Request =
    "/v1/forecast?latitude=55.7983&longitude=49.105"
    "&current=temperature_2m,weather_code,cloud_cover,snow_depth&daily=sunrise,sunset"
    "&timezone=Europe%2FMoscow&timeformat=unixtime&forecast_days=2";

constexpr int64_t FreshAheadSeconds = 900;
constexpr int64_t FreshBehindSeconds = 7200;
constexpr float UnknownCloud = 0.45f;
/// Metres of snow that cover the ground fully.
constexpr float FullSnowDepth = 0.06f;

struct WeatherCode {
    int code;
    std::string_view word;
    WorldWeather weather;
};

constexpr std::string_view Fog = "Туман";
constexpr std::string_view Drizzle = "Морось";
constexpr std::string_view Sleet = "Ледяной дождь";
constexpr std::string_view Shower = "Дождь";
constexpr std::string_view Snowfall = "Снег";
constexpr std::string_view Thunder = "Гроза";

using enum WorldWeather;
// clang-format off
constexpr WeatherCode Codes[] = {
    {0, "Ясно", Sun}, {1, "Малооблачно", Sun}, {2, "Переменная облачность", Sun},
    {3, "Пасмурно", Sun},
    {45, Fog, Sun}, {48, Fog, Sun},
    {51, Drizzle, Rain}, {53, Drizzle, Rain}, {55, Drizzle, Rain},
    {56, Sleet, Rain}, {57, Sleet, Rain}, {66, Sleet, Rain}, {67, Sleet, Rain},
    {61, Shower, Rain}, {63, Shower, Rain}, {65, Shower, Rain},
    {80, Shower, Rain}, {81, Shower, Rain}, {82, Shower, Rain},
    {71, Snowfall, Snow}, {73, Snowfall, Snow}, {75, Snowfall, Snow},
    {77, Snowfall, Snow}, {85, Snowfall, Snow}, {86, Snowfall, Snow},
    {95, Thunder, Rain}, {96, Thunder, Rain}, {99, Thunder, Rain},
};
// clang-format on

const WeatherCode* FindCode(int code)
{
    for (const WeatherCode& known : Codes) {
        if (known.code == code)
            return &known;
    }
    return nullptr;
}

/// False for NaN as well.
bool Within(float value, float low, float high)
{
    return value >= low && value <= high;
}

bool Plausible(const RealWeatherSnapshot& weather)
{
    // The -1000 that TryParse puts for a missing value fails each of these tests: as cloud it has
    // become -10, and as a code it is not in the table.
    return Within(weather.temperature, -70, 60) && Within(weather.cloud, 0, 1) &&
           Within(weather.snowDepth, 0, 10) && ValidCode(weather.code);
}

bool ShinesOn(const DateTime& day, int64_t sunrise, int64_t sunset)
{
    // The order test also keeps SolarAngle from dividing by a day of no length. Only the sunrise
    // is matched to the date.
    return sunrise > 0 && sunrise < sunset &&
           MoscowTime::SameDay(MoscowTime::FromUnix(sunrise), day);
}

void TakeTodaysSun(const Json& daily, int64_t now, RealWeatherSnapshot& weather)
{
    const Json::Items& rises = daily["sunrise"].AsArray();
    const Json::Items& sets = daily["sunset"].AsArray();
    // Lists of unequal length are read as far as the shorter one goes.
    for (size_t i = 0; i < std::min(rises.size(), sets.size()); ++i) {
        if (ShinesOn(MoscowTime::FromUnix(now), rises[i].AsInteger(), sets[i].AsInteger())) {
            weather.sunrise = rises[i].AsInteger();
            weather.sunset = sets[i].AsInteger();
            return;
        }
    }
}

} // namespace

std::string Url()
{
    std::string service = Environment::Get("ZOLVAN_FORECAST_URL").value_or("");
    // A variable that is unset and one that is set but empty both lead to the public service.
    if (service.empty())
        service = PublicService;
    // The request starts with a slash of its own, so one at the end of the service would be
    // doubled.
    if (service.ends_with('/'))
        service.pop_back();
    return service.append(Request);
}

std::optional<RealWeatherSnapshot> TryParse(std::string_view text, int64_t now)
{
    const std::optional<Json> reply = Json::Parse(text);
    if (!reply || (*reply)["error"].AsBool())
        return std::nullopt;

    // A value that is missing or null reads as one that is not plausible.
    constexpr double Missing = -1000;
    const Json& current = (*reply)["current"];
    RealWeatherSnapshot weather{
        .weatherUnix = current["time"].AsInteger(),
        .temperature = float(current["temperature_2m"].AsNumber(Missing)),
        .cloud = float(current["cloud_cover"].AsNumber(Missing) / 100),
        .snowDepth = float(current["snow_depth"].AsNumber(Missing)),
        .code = Math::ToInt(current["weather_code"].AsNumber(Missing)),
        .available = true,
    };
    // Age and plausibility are settled before the sun times, which are optional: a reply without
    // them is still accepted.
    if (!IsFresh(weather.weatherUnix, now) || !Plausible(weather))
        return std::nullopt;
    TakeTodaysSun((*reply)["daily"], now, weather);
    return weather;
}

std::optional<RealWeatherSnapshot> ParseCache(std::string_view text)
{
    const auto weather = RecordJson::Read<RealWeatherSnapshot>(text);
    return weather && Plausible(*weather) ? weather : std::nullopt;
}

bool IsFresh(int64_t weatherUnix, int64_t now)
{
    // With now at 100000, times from 92800 to 100900 are fresh. The margin ahead allows for clocks
    // that disagree slightly.
    return weatherUnix > 0 && weatherUnix <= now + FreshAheadSeconds &&
           weatherUnix >= now - FreshBehindSeconds;
}

bool ValidCode(int code)
{
    return FindCode(code) != nullptr;
}

std::string_view Describe(int code)
{
    const WeatherCode* known = FindCode(code);
    return known ? known->word : Shower;
}

WorldSeason Season(const DateTime& date)
{
    constexpr int March = 3;
    // Counting from March puts the months in the order of the enum: March gives 0, spring, while
    // February wraps from -1 to 11 and gives 3, winter. Reordering WorldSeason would break this.
    return WorldSeason(Math::Wrap(date.month - March, 12) / 3);
}

ClimateState Climate(const RealWeatherSnapshot& weather, bool fresh, const DateTime& localNow)
{
    // Without a known code the preset below is made for sun.
    const WeatherCode* known = fresh ? FindCode(weather.code) : nullptr;
    ClimateState state = ClimateCycle::Preset(Season(localNow), known ? known->weather : Sun,
                                              float(localNow.HourOfDay()));
    // Measured cloud and snow replace the preset's amounts, so even a winter preset loses its full
    // cover: 0.03 metres of snow gives 0.5, and stale weather gives none.
    state.cloud = fresh ? weather.cloud : UnknownCloud;
    state.snowCover = fresh ? Math::Clamp01(weather.snowDepth / FullSnowDepth) : 0;
    return state;
}

float SolarAngle(const RealWeatherSnapshot& weather, const DateTime& localNow, float hour)
{
    // Without today's times, the length of the day follows the year at the city's latitude.
    constexpr float SolarNoon = 12.5f;
    constexpr int SpringEquinox = 80;
    // The day lasts from 6.7 to 17.3 hours over the year. At its longest the sun rises at 3.85 and
    // sets at 21.15.
    const float daylight =
        12 + 5.3f * std::sin(Math::Tau * (localNow.DayOfYear() - SpringEquinox) / 365.25f);
    float rise = SolarNoon - daylight / 2;
    float set = SolarNoon + daylight / 2;
    // A snapshot kept from an earlier day fails this test, and the estimate stays.
    if (ShinesOn(localNow, weather.sunrise, weather.sunset)) {
        rise = float(MoscowTime::FromUnix(weather.sunrise).HourOfDay());
        set = float(MoscowTime::FromUnix(weather.sunset).HourOfDay());
    }

    if (hour >= rise && hour <= set)
        return Math::InverseLerp(rise, set, hour) * 180;
    // The wrap carries the night over midnight. With sunrise at 6 and sunset at 18, 3 o'clock is 9
    // hours into a night of 12, which gives 180 + 135 = 315.
    return 180 + ClimateCycle::Positive(hour - set, 24) / (24 - set + rise) * 180;
}

} // namespace Zolvan::Forecast
