/*
 * Runs the climate on a client from `OnFrame` while the network client is started, and takes it
 * down again when it is not. Several times a second it applies the preview or else the automatic
 * state, and `Apply` keeps that in `current`. `Surround` then takes the strength of rain and snow
 * from there, at the local player's position. `Initialize` has to come before `Apply`, which uses
 * `lighting` without a check.
 */
#include "game/world/environment/WorldClimate.h"

#include "engine/net/NetworkClock.h"
#include "engine/net/NetworkManager.h"
#include "engine/physics/Physics.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleEmitter.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"
#include "game/world/environment/ClimateCycle.h"
#include "game/world/environment/ClimateLighting.h"
#include "game/world/environment/MoscowTime.h"
#include "game/world/environment/RealWorldWeather.h"
#include "game/world/environment/WeatherMaterials.h"
#include "game/world/environment/WeatherShelter.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

constexpr double ApplySeconds = 0.08;
constexpr double ProbeSeconds = 0.2;
constexpr float HeadHeight = 1.6f;
constexpr float HighestRoof = 45;
constexpr float WallHeight = 2.6f;
constexpr float WidestRoom = 50;
/// Nearer than the first tunnel piece that the metro leaves out.
constexpr float TunnelSight = 125;
constexpr float RoomLight = 0.85f;
constexpr float RoomLightPerSecond = 1.2f;
constexpr float CloudHeight = 16;
/// After a longer step the old drops would hang where the viewer no longer is.
constexpr float TeleportDistance = 40;
/// Particles a second, at full strength.
constexpr float RainRate = 400;
constexpr float SnowRate = 40;
constexpr float SmallestRate = 0.1f;

Ref<WorldClimate> active;

bool UnderCover(Vec3 feet)
{
    // The ray starts at head height, so nothing lower than that is taken for a roof.
    return WeatherShelter::Contains(feet) ||
           Physics::Raycast(feet + Vec3::Up * HeadHeight, Vec3::Up, HighestRoof,
                            Layers::Mask(Layers::Environment));
}

/// Under cover, this tells a room from a bus shelter or a bridge.
bool WalledIn(Vec3 feet)
{
    // Four level rays are cast 2.6 above the feet and pass over whatever is lower. Three hits are
    // enough, so a room open on one side counts, while a passage open at both ends has only two.
    int walls = 0;
    for (const Vec3 way : {Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back})
        walls += Physics::Raycast(feet + Vec3::Up * WallHeight, way, WidestRoom,
                                  Layers::Mask(Layers::Environment))
                     .has_value();
    return walls >= 3;
}

void Fall(ParticleEmitter& emitter, Vec3 viewer, float rate)
{
    emitter.Object().SetPosition(viewer + Vec3::Up * CloudHeight);
    emitter.rate = rate;
    // Clearing also removes the drops already in the air, so they vanish at once when the viewer
    // steps under cover.
    if (rate <= SmallestRate)
        emitter.StopAndClear();
    else if (!emitter.Playing())
        emitter.Play();
}

} // namespace

// Both are defined here because the header only declares the types that the unique pointers own,
// and destroying them needs the full types.
WorldClimate::WorldClimate() = default;
WorldClimate::~WorldClimate() = default;

Ref<WorldClimate> WorldClimate::Active()
{
    return active;
}

int WorldClimate::ClimateMaterialCount() const
{
    return materials ? materials->CopyCount() : 0;
}

DateTime WorldClimate::LocalDate()
{
    return MoscowTime::FromUnix(RealWorldWeather::SharedUtcNow());
}

ClimateState WorldClimate::AutomaticClimate()
{
    if (const Ref<RealWorldWeather> weather = RealWorldWeather::Active())
        return weather->Climate();
    // Without a weather component the sky is sunny, with the season and hour of the current date.
    const DateTime now = LocalDate();
    return ClimateCycle::Preset(Forecast::Season(now), WorldWeather::Sun, float(now.HourOfDay()));
}

double WorldClimate::SharedTime()
{
    return NetworkClock::Now();
}

CalendarState WorldClimate::Calendar() const
{
    const CalendarState real = CalendarState::Of(LocalDate());
    // Day and hour are replaced separately: a previewed day can go with the real hour, and the
    // other way round.
    return {previewDay.value_or(real.day), preview ? preview->hour : real.hour};
}

bool WorldClimate::SetPreview(WorldSeason season, WorldWeather weather, float hour)
{
    // A preview may be asked for before the first frame has set things up. If the network client
    // is not started, the next `OnFrame` releases it again.
    Initialize();
    preview = ClimateCycle::Preset(season, weather, hour);
    Apply(*preview);
    return true;
}

bool WorldClimate::SetPreviewDay(int day)
{
    previewDay = CalendarState(day, 0).day;
    return true;
}

void WorldClimate::ClearPreview()
{
    // The preview must be gone before `Apply` runs, which would otherwise still choose the
    // preview's sun angle.
    preview.reset();
    previewDay.reset();
    if (Initialized())
        Apply(AutomaticClimate());
}

void WorldClimate::Surround(Vec3 viewer)
{
    // The exchange stores the new position and yields the old one for the comparison. After a jump
    // the emitters are cleared here and, if it still rains or snows, started again at the new
    // place below.
    if (Distance(std::exchange(lastPosition, viewer), viewer) > TeleportDistance)
        StopPrecipitation();
    if (nextProbe.TryStart(ProbeSeconds)) {
        sheltered = UnderCover(viewer);
        // Depth alone is enough underground. Elsewhere the walls are probed only under cover,
        // which spares four rays in the open. Both results hold until the next probe.
        indoors = viewer.y < DeepestOutdoors || (sheltered && WalledIn(viewer));
    }
    Atmosphere& air = Atmosphere::Current();
    // The light fades instead of jumping: from 0 to 0.85 at 1.2 a second takes about 0.7 seconds.
    air.roomLight = Math::MoveTowards(air.roomLight, indoors ? RoomLight : 0,
                                      RoomLightPerSecond * Clock::UnscaledDelta());
    air.sightBelowGround = viewer.y < DeepestOutdoors ? TunnelSight : 0;
    Fall(*rain, viewer, sheltered ? 0 : current.rain * RainRate);
    Fall(*snow, viewer, sheltered ? 0 : current.snow * SnowRate);
}

void WorldClimate::OnEnabled()
{
    active = this;
}

void WorldClimate::OnFrame()
{
    const Ref<NetworkManager> network = NetworkManager::Active();
    // Reached on every frame without a started client, so `Release` must bear being repeated.
    if (!network || !network->Client().Started()) {
        Release();
        return;
    }

    Initialize();
    if (nextApply.TryStart(ApplySeconds))
        Apply(preview ? *preview : AutomaticClimate());
    if (const Ref<NetworkPlayer> player = WorldChunkStreamer::ActiveOwner())
        Surround(player->Position());
    else
        StopPrecipitation();
}

void WorldClimate::Initialize()
{
    if (Initialized())
        return;
    // `sun` and `skyTemplate` must be set by now. `WeatherMaterials` reads the shader and the
    // material lists through the reference it gets, so those must be set too.
    lighting = std::make_unique<ClimateLighting>(*sun, *skyTemplate);
    materials = std::make_unique<WeatherMaterials>(*this);
    StopPrecipitation();
}

void WorldClimate::Release()
{
    preview.reset();
    previewDay.reset();
    // Ending these two restores the scene. `materials` holds a reference to this object and so
    // must not outlive it.
    materials.reset();
    lighting.reset();
    StopPrecipitation();
}

void WorldClimate::Apply(const ClimateState& state)
{
    constexpr float PreviewSunrise = 6;
    // A preview ignores the live sun times and assumes sunrise at 6: hour 12 gives 6 / 24 * 360 =
    // 90 degrees, and hour 18 gives 180.
    const Ref<RealWorldWeather> weather = preview ? nullptr : RealWorldWeather::Active();
    current = state;
    lighting->Apply(state, weather ? weather->SolarAngle(state.hour)
                                   : (state.hour - PreviewSunrise) / 24 * 360);
}

void WorldClimate::StopPrecipitation()
{
    for (const Ref<ParticleEmitter>& emitter : {rain, snow}) {
        // An emitter may already be destroyed when this runs from `OnDestroyed`.
        if (emitter)
            emitter->StopAndClear();
    }
}

} // namespace Zolvan
