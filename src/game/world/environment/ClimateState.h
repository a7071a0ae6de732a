#pragma once

#include "engine/core/Color.h"

#include <cstdint>

namespace Zolvan {

enum class WorldSeason : uint8_t { Spring, Summer, Autumn, Winter };
enum class WorldWeather : uint8_t { Sun, Rain, Snow };

/// What the city looks like at one moment. Amounts are in 0..1.
struct ClimateState {
    WorldSeason season = WorldSeason::Spring;
    /// Local, 0..24.
    float hour = 0;
    float rain = 0;
    float snow = 0;
    float snowCover = 0;
    float cloud = 0;
    Color leaves;
    Color grass;
};

} // namespace Zolvan
