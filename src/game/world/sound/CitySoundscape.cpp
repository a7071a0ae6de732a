/*
 * Plays the city around the owning player through one source for footsteps and four loops. Each
 * late frame measures how far the player moved, rescans traffic when that is due, fades the loops
 * towards their levels, and then either counts the movement towards a footstep or silences
 * everything. The sources are created on the owner's first such frame. The scan comes before the
 * fade, which reads the engine level and pitch it leaves behind.
 */
#include "game/world/sound/CitySoundscape.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Preferences.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/Objects.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include "game/world/environment/WorldClimate.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

enum Source : size_t { Footsteps, Ambience, Water, Engine, Rain, SourceTotal };
/// A loop's clip follows the four footstep clips.
constexpr size_t LoopClipOffset = 3;

constexpr float LoudVolume = 0.65f;
constexpr float QuietVolume = 0.3f;
constexpr float FadePerSecond = 0.3f;
constexpr double ScanSeconds = 1;
constexpr float EngineReach = 45;

/// Metres in one frame: less is standing, more is a teleport.
constexpr float SmallestStep = 0.001f;
constexpr float LargestStep = 1.5f;

/// Where paving is asphalt, on the ground plan.
struct Area {
    float west, east, south, north;
};
constexpr Area AsphaltAreas[] = {
    {3.25f, 28.5f, -210, -178},
    {-35, 35, -253.5f, -246.5f},
    {-3.25f, 3.25f, -Math::Infinity, -107.001f},
    {-21, 21, -442, -398},
};

bool OnAsphalt(Vec3 point)
{
    return std::ranges::any_of(AsphaltAreas, [&](const Area& area) {
        return point.x >= area.west && point.x <= area.east && point.z >= area.south &&
               point.z <= area.north;
    });
}

float StrideAt(float speed)
{
    // Halfway between the two speeds, at 2.75 metres a second, a stride is 0.86 metres.
    return Math::Lerp(0.6f, 1.12f, Math::InverseLerp(1.5f, 4, speed));
}

} // namespace

float CitySoundscape::Volume()
{
    return Preferences::GetFloat(VolumeKey, LoudVolume);
}

void CitySoundscape::CycleVolume()
{
    const float volume = Volume();
    // The thresholds lie between the three levels, so a stored value that equals none of them
    // still moves on: 0.4 goes to off.
    Preferences::SetFloat(VolumeKey,
                          volume > 0.5f ? QuietVolume : (volume > 0.01f ? 0 : LoudVolume));
    Preferences::Save();
}

float CitySoundscape::WaterWeight(Vec3 point)
{
    constexpr float RiverZ = 550;
    // At 42.5 metres from `RiverZ` the first factor is 0.5; the other two fade the ends over 30
    // metres each.
    return Math::InverseLerp(85, 0, std::abs(point.z - RiverZ)) *
           Math::InverseLerp(-110, -80, point.x) * Math::InverseLerp(700, 670, point.x);
}

FootSurface CitySoundscape::ResolveSurface(std::string_view colliderName, Vec3 point, bool snow)
{
    const auto named = [&](std::string_view word) {
        return colliderName.find(word) != colliderName.npos;
    };
    if (snow)
        return FootSurface::Snow;
    // Paving is tested first, so a name that also holds "Ground" counts as paving; a name with
    // neither word is stone.
    if (named("RoadPaving"))
        return OnAsphalt(point) ? FootSurface::Asphalt : FootSurface::Stone;
    return named("Ground") && !named("Courtyard") ? FootSurface::Grass : FootSurface::Stone;
}

void CitySoundscape::OnCreated()
{
    player = Get<NetworkPlayer>();
}

void CitySoundscape::OnLate()
{
    if (!player || !player->IsOwner() || !player->IsClient()) {
        Silence();
        return;
    }
    if (sources.empty())
        CreateSources();

    // The position is taken on muted frames too, so the way walked in silence does not count as
    // one leap when sound returns.
    const float moved = Distance(std::exchange(previous, Position()), Position());
    const bool listening = focused && player->localCamera && player->localCamera->Enabled();
    const float volume = listening ? Volume() : 0;
    if (nextScan.Ready())
        ScanTraffic();
    FadeLoops(volume);
    if (volume > 0) {
        Walk(moved, volume);
    } else {
        // This cuts the loops at once; the fade is heard only when sound returns or a level
        // changes.
        Silence();
        distance = 0;
    }
}

void CitySoundscape::OnFocusChanged(bool hasFocus)
{
    focused = hasFocus;
    // Late frames may not have run in the meantime, so the starting point is taken afresh.
    previous = Position();
    distance = 0;
    if (!focused)
        Silence();
}

void CitySoundscape::CreateSources()
{
    previous = Position();
    for (size_t i = 0; i < SourceTotal; ++i) {
        auto& source = Object().CreateChild(fmt::format("CityAudio{}", i)).Add<AudioSource>();
        source.volume = 0;
        source.loop = i != Footsteps;
        source.priority = source.loop ? 200 : 100;
        if (source.loop) {
            // Ambience is source 1 and takes clip 4, the first after the footsteps.
            source.clip = clips[i + LoopClipOffset];
            // Loops run on at volume 0, so sounding them later is only a change of volume.
            source.Play();
        }
        sources.emplace_back(source);
    }
}

void CitySoundscape::ScanTraffic()
{
    nextScan.Start(ScanSeconds);
    engineTarget = 0;
    enginePitch = 1;
    // Only the loudest engine is kept, not a sum. One at 22.5 metres and 7.5 metres a second gives
    // level 0.12 and pitch 1.125.
    const auto offer = [this](Vec3 position, float metresPerSecond) {
        const float loudness =
            0.24f * Math::InverseLerp(EngineReach, 0, Distance(position, Position()));
        if (loudness <= engineTarget)
            return;
        engineTarget = loudness;
        enginePitch = Math::Lerp(0.8f, 1.45f, metresPerSecond / 15);
    };

    for (const NetworkVehicle& vehicle : Objects::Each<NetworkVehicle>()) {
        if (!vehicle.Physics()->twoWheeler && vehicle.Seat()->Driver())
            offer(vehicle.Position(), std::abs(vehicle.Motion().Speed) / KphPerMetreASecond);
    }
    for (const CityBusVisual& bus : Objects::Each<CityBusVisual>()) {
        if (bus.visual && bus.visual->ActiveInHierarchy())
            offer(bus.Position(), bus.LastPose().speed);
    }
}

void CitySoundscape::FadeLoops(float volume)
{
    const Ref<WorldClimate> climate = WorldClimate::Active();
    const bool indoors = climate && climate->Indoors();
    const float rain = climate ? climate->Current().rain : 0;
    waterLevel = WaterWeight(Position()) * (indoors ? 0.08f : 1);

    const auto fade = [&](Source loop, float level) {
        float& present = sources[loop]->volume;
        // Unscaled time keeps the fade at its own rate when the game clock slows. Outdoor ambience
        // at volume 0.65 rises from 0 to 0.0585 in about 0.2 seconds.
        present =
            Math::MoveTowards(present, volume * level, FadePerSecond * Clock::UnscaledDelta());
    };
    fade(Ambience, 0.09f * (indoors ? 0.12f : 1));
    fade(Water, 0.22f * waterLevel);
    fade(Engine, engineTarget * (indoors ? 0.15f : 1));
    fade(Rain, 0.19f * rain * (indoors ? 0.2f : 1));
    sources[Engine]->pitch = Math::Lerp(sources[Engine]->pitch, enginePitch, 2 * Clock::Delta());
}

bool CitySoundscape::OnFoot() const
{
    return (!player->motor || player->motor->Grounded()) &&
           (!player->health || player->health->IsAlive()) && !player->InTransport() &&
           !player->ModalOpen();
}

void CitySoundscape::Walk(float moved, float volume)
{
    const bool stepping = moved >= SmallestStep && moved <= LargestStep && OnFoot();
    // The ray starts 0.25 metres above the position and reaches as far below it.
    const auto ground = stepping ? Physics::Raycast(Position() + Vec3::Up * 0.25f, Vec3::Down, 0.5f,
                                                    Layers::Mask(Layers::Environment))
                                 : std::nullopt;
    // A frame without a proper step or without ground drops the partial stride.
    distance = ground ? distance + moved : 0;
    const float stride = StrideAt(moved / std::max(Clock::Delta(), 0.001f));
    // Without ground the distance is 0, shorter than a stride, so past this point `ground` holds a
    // hit.
    if (distance < stride)
        return;

    const Ref<WorldClimate> climate = WorldClimate::Active();
    // The rest carries over: 0.9 metres at a stride of 0.86 leaves 0.04.
    distance = std::fmod(distance, stride);
    surface = ResolveSurface(ground->collider->Name(), Position(),
                             climate && !climate->Indoors() && climate->Current().snowCover > 0.5f);
    AudioSource& feet = *sources[Footsteps];
    feet.volume = 0.34f * volume;
    feet.pitch = footstepsPlayed % 2 == 0 ? 0.97f : 1.04f;
    feet.PlayOnce(clips[size_t(surface)]);
    ++footstepsPlayed;
}

void CitySoundscape::Silence()
{
    for (const Ref<AudioSource>& source : sources) {
        if (!source)
            continue;
        source->volume = 0;
        if (!source->loop)
            source->Stop();
    }
}

} // namespace Zolvan
