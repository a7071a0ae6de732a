/*
 * Tests the parser of weather replies, the climate made from them, and the calendars. Reply builds
 * a sound message around Noon and replaces one value, so that a refusal can be put down to that
 * value. TryParse turns the text into a snapshot or nothing; Climate and SolarAngle then work from
 * the snapshot and a Moscow time. The calendar tests need no reply and probe the edges of days,
 * seasons and schedules.
 */
#include "game/world/environment/Forecast.h"
#include "engine/core/Json.h"
#include "game/world/environment/MoscowTime.h"
#include "game/world/environment/WorldCalendar.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

/// Wednesday 15 July 2026, noon in Moscow.
constexpr int64_t Noon = 1'784'106'000;
constexpr int64_t Hour = 3600;

/// A sound reply with one current value replaced.
std::string Reply(std::string_view key = "interval", Json value = 900)
{
    Json current = Json::Object({{"time", Noon},
                                 {"temperature_2m", 21.5},
                                 {"weather_code", 80},
                                 {"cloud_cover", 40},
                                 {"snow_depth", 0.03}});
    // With the default key this adds a field and leaves the values above as they are.
    current.Set(key, std::move(value));
    // Only the third pair holds Noon: the first ended 16 hours before it, the second sets an hour
    // before it rises, and the fourth sunrise has no sunset.
    const Json daily =
        Json::Object({{"sunrise", Json::Array({Noon - 32 * Hour, Noon + Hour, Noon - 8 * Hour, 5})},
                      {"sunset", Json::Array({Noon - 16 * Hour, Noon, Noon + 8 * Hour})}});
    return Json::Object({{"current", current}, {"daily", daily}}).ToString();
}

TEST(Forecast, AReplyGivesTodaysWeatherAndSun)
{
    const RealWeatherSnapshot weather = Forecast::TryParse(Reply(), Noon).value();
    EXPECT_EQ(weather.temperature, 21.5f);
    EXPECT_EQ(weather.sunrise, Noon - 8 * Hour);

    const DateTime now = MoscowTime::FromUnix(Noon);
    const ClimateState fresh = Forecast::Climate(weather, true, now);
    EXPECT_EQ(std::tuple(fresh.season, fresh.hour, fresh.rain, fresh.cloud),
              std::tuple(WorldSeason::Summer, 12.0f, 1.0f, 0.4f));
    EXPECT_FLOAT_EQ(fresh.snowCover, 0.5f);
    // Weather that is not fresh loses its rain and snow and gets a fixed cloud of 0.45.
    const ClimateState stale = Forecast::Climate(weather, false, now);
    EXPECT_EQ(std::tuple(stale.rain, stale.cloud, stale.snowCover), std::tuple(0.0f, 0.45f, 0.0f));

    // Sunset at 20:00 is 180 degrees, and midnight, halfway through the night to the 04:00
    // sunrise, is 270. Without sun times the peak of 90 falls at 12:30.
    EXPECT_FLOAT_EQ(Forecast::SolarAngle(weather, now, 20), 180);
    EXPECT_FLOAT_EQ(Forecast::SolarAngle(weather, now, 0), 270);
    EXPECT_FLOAT_EQ(Forecast::SolarAngle({}, now, 12.5f), 90);
}

TEST(Forecast, ValuesAreTakenUpToTheirLimitsAndNoFarther)
{
    // The time may be 900 s ahead or 7200 s behind. INT64_MIN would overflow a plain subtraction,
    // and code 62 is refused although it lies between accepted ones.
    const struct {
        const char* key;
        Json accepted;
        Json refused;
    } cases[] = {
        {"time", Noon + 900, Noon + 901}, {"time", Noon - 7200, Noon - 7201},
        {"time", Noon, INT64_MIN},        {"temperature_2m", -70, 60.5},
        {"temperature_2m", 60, Json()},   {"temperature_2m", 0, "warm"},
        {"cloud_cover", 100, 100.5},      {"snow_depth", 10, 10.01},
        {"snow_depth", 0, 1e300},         {"weather_code", 99, 62},
        {"weather_code", 0, Json()},
    };
    for (const auto& limit : cases) {
        EXPECT_TRUE(Forecast::TryParse(Reply(limit.key, limit.accepted), Noon)) << limit.key;
        EXPECT_FALSE(Forecast::TryParse(Reply(limit.key, limit.refused), Noon)) << limit.key;
    }
    for (const std::string& text : {std::string(), std::string("[]"), Reply().substr(0, 90),
                                    R"({"error":true,)" + Reply().substr(1)})
        EXPECT_FALSE(Forecast::TryParse(text, Noon)) << text;
}

TEST(Calendar, TheDayAndTheSeasonTurnAtMoscowMidnight)
{
    // Monday 30 November, 21:00 UTC.
    const int64_t midnight = DateTime{2026, 11, 30, 21}.ToUnix();
    // Moscow is three hours ahead of UTC, so the turn falls on 1 December, 00:00 there.
    const DateTime before = MoscowTime::FromUnix(midnight - 0.5);
    const DateTime after = MoscowTime::FromUnix(midnight);

    EXPECT_EQ(CalendarState::Of(before).Name(), "Понедельник");
    EXPECT_GT(CalendarState::Of(before).hour, 23.99f);
    EXPECT_EQ(Forecast::Season(before), WorldSeason::Autumn);
    EXPECT_EQ(CalendarState::Of(after).Name(), "Вторник");
    EXPECT_EQ(CalendarState::Of(after).hour, 0);
    EXPECT_EQ(Forecast::Season(after), WorldSeason::Winter);
    EXPECT_EQ(Forecast::Season({2027, 3, 1}), WorldSeason::Spring);
    // Days count from Monday as 0, which makes Sunday 6.
    EXPECT_EQ(CalendarState::Of({2026, 11, 29}).day, 6);

    // These samples fit 30 units to the hour, starting at 09:00: 450 is 15 hours on, the next
    // midnight, and -271 is just over 9 hours back, on the day before, which wraps to 6.
    EXPECT_EQ(WorldCalendar::Sample(0).hour, 9);
    EXPECT_EQ(WorldCalendar::Sample(450).day, 1);
    EXPECT_EQ(WorldCalendar::Sample(-271).day, 6);
}

TEST(Calendar, SchedulesOpenAndCloseOnTheHour)
{
    using enum ResidentSchedule;
    // Hours after midnight belong to the evening before: Sunday at 1.99 is still Saturday's night,
    // but Friday at 1 is Thursday's and closed. Day -1 wraps to Sunday.
    const struct {
        ResidentSchedule schedule;
        CalendarState open;
        CalendarState closed;
    } cases[] = {
        {Daytime, {0, 8}, {0, 7.99f}},
        {Daytime, {0, 22.99f}, {0, 23}},
        {Weekend, {-1, 10}, {4, 12}},
        {WeekendEvening, {5, 1}, {4, 20}},
        {FridaySaturdayNight, {6, 1.99f}, {6, 2}},
        {FridaySaturdayNight, {4, 18}, {4, 1}},
        {FridaySaturdayNight, {5, 23}, {6, 23}},
    };
    for (const auto& edge : cases) {
        EXPECT_TRUE(edge.open.Allows(edge.schedule)) << &edge - cases;
        EXPECT_FALSE(edge.closed.Allows(edge.schedule)) << &edge - cases;
    }
}

} // namespace

} // namespace Zolvan
