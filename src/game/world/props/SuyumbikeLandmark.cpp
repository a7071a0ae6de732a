/*
 * Sets the uplights about three times a second from the night amount and the distance between the
 * active owner and the tower. Without a player they are off.
 */
#include "game/world/props/SuyumbikeLandmark.h"

#include "engine/render/Light.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/environment/ClimateGlobals.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

constexpr double RefreshSeconds = 0.3;
constexpr float Reach = 150;
/// The night amount at which the lights come on.
constexpr float Dusk = 0.05f;
constexpr float FullIntensity = 3.5f;

} // namespace

void SuyumbikeLandmark::OnFrame()
{
    if (!next.TryStart(RefreshSeconds))
        return;

    const float night = ClimateGlobals::NightAmount();
    const Ref<NetworkPlayer> player = WorldChunkStreamer::ActiveOwner();
    const bool near =
        player && Distance(player->Position(), tower ? tower->Position() : Position()) < Reach;
    for (const Ref<Light>& light : uplights) {
        light->SetEnabled(near && night > Dusk);
        // At a night amount of 0.5 the intensity is 1.75; it is set on disabled lights too.
        light->intensity = night * FullIntensity;
    }
}

} // namespace Zolvan
