/*
 * Decides each frame which lamps of a vehicle glow and whether it casts real light. The glow
 * depends on night, rain and the driver, while the beams also depend on how near the vehicle is to
 * the local player. OnFrame sets the flags first, and then the beams and both sets of lamps follow
 * from them.
 */
#include "game/characters/vehicles/VehicleLighting.h"

#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Objects.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/DedicatedServer.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {

namespace {

constexpr float Dusk = 0.08f;
constexpr float HeavyRain = 0.2f;
constexpr float BeamReach = 65;
constexpr int VehiclesWithBeams = 2;
constexpr float NightBeam = 3.2f;
constexpr float DayBeam = 1.4f;
constexpr Color HeadlightOff{0.1f, 0.1f, 0.08f};
constexpr Color BrakeLight{3.5f, 0, 0};
constexpr Color TailLightOff{0.12f, 0, 0};

void SetGlow(const std::vector<Ref<Renderer>>& lamps, Color glow)
{
    for (const auto& lamp : lamps) {
        // Compared first, so that a lamp is written to only when its glow changes.
        if (lamp && lamp->Properties().GetColor("_EmissionColor") != glow)
            lamp->Properties().SetColor("_EmissionColor", glow);
    }
}

} // namespace

void VehicleLighting::OnCreated()
{
    vehicle = Require<NetworkVehicle>();
}

void VehicleLighting::OnFrame()
{
    if (IsDedicatedServer())
        SetEnabled(false);
    if (!vehicle->IsClient())
        return SetBeams(0);

    const bool night = ShaderGlobals().GetFloat("_ZolvanNight") > Dusk;
    const auto climate = WorldClimate::Active();
    const bool driven = bool(vehicle->Seat()->Driver());
    headlightsOn = night || driven || (climate && climate->Current().rain > HeavyRain);
    // An empty vehicle may have its brakes on, but shows no brake lights.
    brakeLightsOn = driven && vehicle->Motion().Braking;

    // No beams by day without a reason for headlights, a weaker beam by day with one, and the full
    // beam at night.
    SetBeams(!headlightsOn || !AmongNearest() ? 0 : night ? NightBeam : DayBeam);
    SetGlow(front, headlightsOn ? HeadlightOn : HeadlightOff);
    SetGlow(rear, brakeLightsOn ? BrakeLight : headlightsOn ? TailLightOn : TailLightOff);
}

bool VehicleLighting::AmongNearest() const
{
    const auto player = WorldChunkStreamer::ActiveOwner();
    // With no local player the distance equals the reach, so the method returns before it needs
    // the player below.
    const float distance = player ? Distance(player->Position(), Position()) : BeamReach;
    if (distance >= BeamReach)
        return false;

    // Vehicles at 10, 20 and 30 m count 0, 1 and 2 nearer ones, so the third gets no beams. Those
    // with their headlights off count too.
    int nearer = 0;
    for (const VehicleLighting& other : Objects::Each<VehicleLighting>()) {
        nearer += other.ActiveAndEnabled() && other.vehicle->IsClient() &&
                  Distance(player->Position(), other.Position()) < distance;
    }
    return nearer < VehiclesWithBeams;
}

void VehicleLighting::SetBeams(float intensity)
{
    // Counted afresh on each call, so lights that are gone are left out.
    activeBeams = 0;
    for (const auto& beam : beams) {
        if (!beam)
            continue;
        beam->SetEnabled(intensity > 0);
        if (intensity > 0) {
            beam->intensity = intensity;
            ++activeBeams;
        }
    }
}

} // namespace Zolvan
