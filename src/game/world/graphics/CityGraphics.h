#pragma once

#include "engine/core/Event.h"

#include <boost/describe.hpp>
#include <cstdint>
#include <string_view>

namespace Zolvan {

enum class CityGraphicsMode : uint8_t { Performance, Beautiful, Balanced, Custom };

enum class CityGraphicsOption : uint8_t {
    FrameRate,
    Textures,
    Shadows,
    Antialiasing,
    Distance,
    Models,
    Decoration,
    Lighting,
    Outline
};

/// The player's choice of graphics, for the whole process. A headless process applies none of it.
namespace CityGraphics {

constexpr std::string_view PreferenceKey = "Zolvan.Graphics.Mode.v1";
constexpr std::string_view SettingsKey = "Zolvan.Graphics.Custom.v1";

/// Levels from 0: up to 1 for `fps`, `textures` and `outline`, up to 2 for the rest.
struct Settings {
    int32_t version = 2;
    int32_t fps = 0;
    int32_t textures = 0;
    int32_t shadows = 0;
    int32_t aa = 0;
    int32_t distance = 0;
    int32_t models = 0;
    int32_t decoration = 0;
    int32_t lighting = 0;
    int32_t outline = 0;

    void Clamp();
    bool operator==(const Settings&) const = default;
};
BOOST_DESCRIBE_STRUCT(Settings, (),
                      (version, fps, textures, shadows, aa, distance, models, decoration, lighting,
                       outline))

/// Raised after settings have been applied.
Event<>& Changed();

bool Headless();
CityGraphicsMode Mode();
Settings Current();
Settings Preset(CityGraphicsMode mode);

bool Beautiful();
bool Outlines();
int Decoration();
int TargetFps();
/// Metres.
float DrawDistance();
/// The far clip of the game's cameras, which also bounds streaming and the fog.
float TopDownDrawDistance();
/// How many street lamps may be lit.
int RoadLightBudget();

/// At start-up: applies the stored choice, and keeps its frame rate across scene loads.
void Boot();
/// Applies the stored choice without saving.
void Reload();
/// Ignores `Custom` and undefined modes.
void Select(CityGraphicsMode mode, bool save);
void ApplyCustom(const Settings& settings, bool save);
/// Steps one option to its next level, as a custom choice, and saves.
void Cycle(CityGraphicsOption option);
void ApplyFrameRate();

} // namespace CityGraphics

} // namespace Zolvan
