/*
 * Gathers the court's lamps once, switched off, then decides about every 0.4 s whether the local
 * player should see them lit.
 */
#include "game/economy/sport/CourtLighting.h"

#include "engine/render/Light.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/environment/ClimateGlobals.h"

namespace Zolvan {
namespace {

constexpr double EvaluationSeconds = 0.4;
constexpr float Dusk = 0.08f;
constexpr float LitMargin = 15;
constexpr float NightIntensity = 3.2f;

} // namespace

void CourtLighting::OnCreated()
{
    lamps = Object().GetAllInChildren<Light>(Inactive::Include);
    for (const Ref<Light>& lamp : lamps)
        lamp->SetEnabled(false);
}

void CourtLighting::OnFrame()
{
    if (!evaluation.TryStart(EvaluationSeconds))
        return;

    const float night = Math::Clamp01(ClimateGlobals::NightAmount());
    const Ref<NetworkPlayer> viewer = NetworkPlayer::Local();
    const Ref<NetworkSportCourt> court = Get<NetworkSportCourt>();
    // The empty viewer is ruled out before its position is read. Asking for the nearest football
    // court keeps neighbours with overlapping 15 m margins from lighting up together.
    const bool lit = night > Dusk && viewer && court->Contains(viewer->Position(), LitMargin) &&
                     NetworkSportCourt::NearestFootball(viewer->Position()) == court;
    for (const Ref<Light>& lamp : lamps) {
        lamp->SetEnabled(lit);
        // Brightness follows the darkness: a night of 0.5 gives 3.2 * 0.5 = 1.6.
        lamp->intensity = NightIntensity * night;
    }
}

} // namespace Zolvan
