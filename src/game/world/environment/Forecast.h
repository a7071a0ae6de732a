#pragma once

#include "engine/core/DateTime.h"
#include "game/world/environment/ClimateState.h"
#include "game/world/environment/RealWeatherSnapshot.h"

#include <optional>
#include <string>
#include <string_view>

/// Reads the forecast service's replies and turns them into climate. `now` is in Unix seconds.
namespace Zolvan::Forecast {

/// The request, on the service named by ZOLVAN_FORECAST_URL or else on a public one.
std::string Url();

/// Empty for a reply that is malformed, incomplete, implausible or stale.
std::optional<RealWeatherSnapshot> TryParse(std::string_view text, int64_t now);
/// Empty for text that is malformed or holds implausible weather.
std::optional<RealWeatherSnapshot> ParseCache(std::string_view text);

bool IsFresh(int64_t weatherUnix, int64_t now);
bool ValidCode(int code);
/// One short word for a caption.
std::string_view Describe(int code);

WorldSeason Season(const DateTime& date);
/// Weather that is not fresh leaves a fair day of the season.
ClimateState Climate(const RealWeatherSnapshot& weather, bool fresh, const DateTime& localNow);
/// Degrees along the sun's path: 0 at sunrise, 180 at sunset, on to 360 through the night.
float SolarAngle(const RealWeatherSnapshot& weather, const DateTime& localNow, float hour);

} // namespace Zolvan::Forecast
