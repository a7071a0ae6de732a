#pragma once

#include "game/world/environment/ClimateState.h"

#include <array>

namespace Zolvan::ClimateCycle {

/// One day of the accelerated calendar.
constexpr double DaySeconds = 720;

/// By season.
constexpr std::array<Color, 4> Leaves = {{
    {0.38f, 0.58f, 0.2f},
    {0.21f, 0.39f, 0.18f},
    {0.77f, 0.34f, 0.075f},
    {0.27f, 0.31f, 0.24f},
}};
constexpr std::array<Color, 4> Grass = {{
    {0.39f, 0.54f, 0.26f},
    {0.34f, 0.46f, 0.25f},
    {0.48f, 0.4f, 0.22f},
    {0.45f, 0.48f, 0.43f},
}};

/// The hour wraps into the day.
ClimateState Preset(WorldSeason season, WorldWeather weather, float hour);

/// The value wrapped into 0..span.
float Positive(float value, float span);

} // namespace Zolvan::ClimateCycle
