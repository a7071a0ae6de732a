/*
 * Holds the graphics mode and option levels of the process and turns them into renderer settings,
 * draw distances and a light budget. `Boot` loads the stored choice through `Reload`, while
 * `Select`, `ApplyCustom` and `Cycle` change it. These paths end in the internal `Apply`, which
 * raises `Changed` last so that listeners read the new values. The level tables are indexed
 * without a check, so `current` has to come from a preset or pass through `Clamp`.
 */
#include "game/world/graphics/CityGraphics.h"

#include "engine/core/Application.h"
#include "engine/core/Preferences.h"
#include "engine/core/RecordJson.h"
#include "engine/os/Device.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scenes.h"

namespace Zolvan::CityGraphics {
namespace {

struct Option {
    // A pointer to the member lets `Clamp` and `Cycle` handle the options alike.
    int32_t Settings::*level;
    // Inclusive, so a table indexed by this option needs one entry more than this.
    int32_t highest;
};

/// In the order of `CityGraphicsOption`.
constexpr Option Options[] = {
    {&Settings::fps, 1},        {&Settings::textures, 1}, {&Settings::shadows, 2},
    {&Settings::aa, 2},         {&Settings::distance, 2}, {&Settings::models, 2},
    {&Settings::decoration, 2}, {&Settings::lighting, 2}, {&Settings::outline, 1},
};

// By level.
constexpr float DrawDistances[] = {450, 900, 1500};
constexpr float TopDownDistances[] = {160, 260, 260};
constexpr int RoadLights[] = {3, 5, 8};
constexpr int PixelLights[] = {2, 4, 6};
constexpr int Samples[] = {0, 2, 4};
constexpr float DetailBiases[] = {0.7f, 1.1f, 1.65f};
constexpr float ShadowDistances[] = {0, 25, 75};
constexpr ShadowQuality ShadowQualities[] = {ShadowQuality::Off, ShadowQuality::Hard,
                                             ShadowQuality::Soft};

CityGraphicsMode mode = CityGraphicsMode::Performance;
// Reads `mode`, which must therefore stay defined above it.
Settings current = Preset(mode);

RenderQuality QualityOf(const Settings& settings)
{
    const bool bestShadows = settings.shadows == 2;
    return {
        .verticalSync = false,
        .shadows = ShadowQualities[settings.shadows],
        .shadowDistance = ShadowDistances[settings.shadows],
        .shadowResolution = bestShadows ? 2048 : 1024,
        .shadowCascades = bestShadows ? 2 : 0,
        .antialiasing = Samples[settings.aa],
        .pixelLights = PixelLights[settings.lighting],
        .softParticles = settings.lighting == 2,
        .cornerShadeAndGlow = settings.lighting == 2,
        .textureMipLimit = settings.textures == 0 ? 1 : 0,
        .anisotropicFiltering = settings.textures == 1,
        .detailBias = DetailBiases[settings.models],
        .finestDetailLevel = 0,
    };
}

void Apply(bool save)
{
    // In batch mode `mode` and `current` still change, but nothing is rendered differently, saved
    // or announced.
    if (Headless())
        return;

    RenderQuality::Current() = QualityOf(current);
    ApplyFrameRate();
    if (save) {
        // The mode is stored as its number, so renumbering the enum would change the meaning of
        // saved choices.
        Preferences::SetInt(PreferenceKey, int(mode));
        // A preset leaves the stored custom settings untouched.
        if (mode == CityGraphicsMode::Custom)
            Preferences::SetString(SettingsKey, RecordJson::Write(current));
        Preferences::Save();
    }
    Changed().Raise();
}

std::optional<Settings> StoredCustom()
{
    auto stored = RecordJson::Read<Settings>(Preferences::GetString(SettingsKey));
    // Settings of an unknown version are dropped rather than half understood, and `Reload` then
    // falls back to the device's default.
    if (!stored || (stored->version != 1 && stored->version != 2))
        return std::nullopt;
    // Settings of version 1 start without outlines, whatever was read for them.
    if (stored->version == 1)
        stored->outline = 0;
    return stored;
}

} // namespace

void Settings::Clamp()
{
    // An fps level of 5 becomes 1, and a negative one 0. `version` is not among the options and is
    // left alone.
    for (const Option& option : Options)
        this->*option.level = Math::Clamp(this->*option.level, 0, option.highest);
}

Event<>& Changed()
{
    // Built on first use, so it exists no matter which caller comes first.
    static Event<> changed;
    return changed;
}

bool Headless()
{
    return Application::IsBatchMode();
}

CityGraphicsMode Mode()
{
    return mode;
}

Settings Current()
{
    return current;
}

Settings Preset(CityGraphicsMode wanted)
{
    // Used by two of the presets: on a phone they aim for 30 frames a second, whereas Balanced
    // asks for 60 on any device.
    const int32_t fps = Device::IsPhone() ? 0 : 1;
    switch (wanted) {
    case CityGraphicsMode::Beautiful:
        return {.fps = fps,
                .textures = 1,
                .shadows = 2,
                .aa = 2,
                .distance = 2,
                .models = 2,
                .decoration = 2,
                .lighting = 2,
                .outline = 1};
    case CityGraphicsMode::Balanced:
        return {.fps = 1,
                .textures = 1,
                .shadows = 1,
                .aa = 1,
                .distance = 1,
                .models = 1,
                .decoration = 1,
                .lighting = 1};
    default:
        // Also the answer for `Custom`. Fields not named here keep the defaults of `Settings`.
        return {.fps = fps, .shadows = 1};
    }
}

bool Beautiful()
{
    return mode == CityGraphicsMode::Beautiful;
}

bool Outlines()
{
    return current.outline == 1;
}

int Decoration()
{
    return current.decoration;
}

int TargetFps()
{
    return current.fps != 0 ? 60 : 30;
}

float DrawDistance()
{
    return DrawDistances[current.distance];
}

float TopDownDrawDistance()
{
    return TopDownDistances[current.distance];
}

int RoadLightBudget()
{
    return RoadLights[current.lighting];
}

void Boot()
{
    if (Headless())
        return;

    Reload();
    // Serves as a lasting identity for the subscription. Unsubscribing it first means that a
    // second `Boot` does not leave two.
    static const Tracked process;
    Scenes::Loaded().Unsubscribe(process);
    Scenes::Loaded().Subscribe(process, [](Scene&) { ApplyFrameRate(); });
}

void Reload()
{
    const int stored = Preferences::GetInt(PreferenceKey, -1);
    const auto custom = stored == int(CityGraphicsMode::Custom) ? StoredCustom() : std::nullopt;
    // A missing or unknown mode, or custom settings that cannot be read, ends in the device's
    // default. Nothing is saved on these paths, so loading never overwrites the stored choice.
    if (custom)
        ApplyCustom(*custom, false);
    else if (stored >= 0 && stored < int(CityGraphicsMode::Custom))
        Select(CityGraphicsMode(stored), false);
    else
        Select(Device::IsPhone() ? CityGraphicsMode::Performance : CityGraphicsMode::Beautiful,
               false);
}

void Select(CityGraphicsMode wanted, bool save)
{
    // `Custom` has no preset of its own and is reached only through `ApplyCustom`.
    if (wanted >= CityGraphicsMode::Custom)
        return;
    mode = wanted;
    current = Preset(wanted);
    Apply(save);
}

void ApplyCustom(const Settings& settings, bool save)
{
    mode = CityGraphicsMode::Custom;
    current = settings;
    // Stamps the version of a new `Settings`, whatever the caller's copy carried, so that saved
    // data matches the current layout.
    current.version = Settings{}.version;
    // Must come before `Apply`, which indexes the tables with these levels.
    current.Clamp();
    Apply(save);
}

void Cycle(CityGraphicsOption which)
{
    if (size_t(which) >= std::size(Options))
        return;
    const Option& option = Options[size_t(which)];
    Settings next = current;
    // Wraps past the highest level: shadows go 0, 1, 2 and back to 0. One step from a preset turns
    // the whole set into a saved custom one.
    next.*option.level = (next.*option.level + 1) % (option.highest + 1);
    ApplyCustom(next, true);
}

// Kept apart from `Apply` because `Boot` also repeats it after each scene load, without raising
// `Changed`.
void ApplyFrameRate()
{
    if (!Headless())
        Application::SetTargetFrameRate(TargetFps());
}

} // namespace Zolvan::CityGraphics
