#pragma once

#include "engine/render/PropertyBlock.h"

/// The global shader values that the climate publishes.
namespace Zolvan::ClimateGlobals {

constexpr std::string_view Night = "_ZolvanNight";
constexpr std::string_view Snow = "_ZolvanSnow";
constexpr std::string_view Wet = "_ZolvanWet";
constexpr std::string_view Winter = "_ZolvanWinter";
constexpr std::string_view Leaves = "_ZolvanLeaves";
constexpr std::string_view Grass = "_ZolvanGrass";

/// 0 by day, 1 at night; 0 without a climate.
inline float NightAmount()
{
    return ShaderGlobals().GetFloat(Night);
}

/// Whether it is winter, or there is snow at another time of the year.
inline bool IsWinter()
{
    return ShaderGlobals().GetFloat(Winter) > 0;
}

} // namespace Zolvan::ClimateGlobals
