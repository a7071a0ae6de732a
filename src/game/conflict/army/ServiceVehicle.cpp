/*
 * Decides who may drive a service's vehicle and, on clients, animates its look each frame.
 * Lettering is switched on or off by the side the local player's camera is on, and beacons flash
 * while someone is driving.
 */
#include "game/conflict/army/ServiceVehicle.h"

#include "engine/render/Camera.h"
#include "engine/render/WorldText.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

constexpr Color BeaconGlow{0.1f, 0.4f, 3};
constexpr double FlashesPerSecond = 4;

} // namespace

bool ServiceVehicle::Allows(const Ref<const PlayerInteractor>& player) const
{
    const Ref<NetworkCityRole> role = player ? player->Get<NetworkCityRole>() : nullptr;
    return role && role->Role() == requiredRole && role->CanAct() && !role->Busy();
}

void ServiceVehicle::OnCreated()
{
    seat = Get<VehicleSeat>();
    // Collected once, inactive ones included, so lettering added later is not handled.
    markings = Object().GetAllInChildren<WorldText>(Inactive::Include);
}

void ServiceVehicle::OnFrame()
{
    if (!seat || !seat->IsClient())
        return;

    // Lettering seen from behind would read mirrored.
    if (const Ref<NetworkPlayer> viewer = WorldChunkStreamer::ActiveOwner()) {
        const Vec3 eye = viewer->localCamera->Position();
        for (const Ref<WorldText>& marking : markings)
            marking->SetEnabled(Dot(eye - marking->Position(), marking->Object().Forward()) < 0);
    }

    // The count goes up for each beacon as well, so neighbours alternate. At 2.6 s it starts at
    // 10, lighting the first and not the second; at 2.8 s it starts at 11 and they swap.
    int64_t flash = Math::ToInt64(Clock::Game() * FlashesPerSecond);
    for (const Ref<Renderer>& beacon : beacons) {
        const bool lit = flash++ % 2 == 0 && seat->Driver();
        beacon->Properties().SetColor("_EmissionColor", lit ? BeaconGlow : Color::Black);
    }
}

} // namespace Zolvan
