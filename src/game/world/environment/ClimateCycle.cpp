/*
 * Builds a climate from a season, a kind of weather and an hour, using fixed amounts. Snow cover
 * follows the season and not the weather, so winter has it even in sun.
 */
#include "game/world/environment/ClimateCycle.h"

#include "engine/core/Math.h"

namespace Zolvan::ClimateCycle {

ClimateState Preset(WorldSeason season, WorldWeather weather, float hour)
{
    constexpr float OvercastCloud = 0.9f;
    return {
        .season = season,
        .hour = Positive(hour, 24),
        .rain = weather == WorldWeather::Rain ? 1.0f : 0.0f,
        .snow = weather == WorldWeather::Snow ? 1.0f : 0.0f,
        .snowCover = season == WorldSeason::Winter ? 1.0f : 0.0f,
        .cloud = weather == WorldWeather::Sun ? 0 : OvercastCloud,
        .leaves = Leaves.at(size_t(season)),
        .grass = Grass.at(size_t(season)),
    };
}

float Positive(float value, float span)
{
    // An hour of -1 in a span of 24 becomes 23.
    return Math::Repeat(value, span);
}

} // namespace Zolvan::ClimateCycle
