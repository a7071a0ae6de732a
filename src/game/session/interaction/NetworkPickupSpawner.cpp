/*
 * Each frame the server checks whether its pickup is still spawned, and if not, spawns another
 * once the delay has run out.
 */
#include "game/session/interaction/NetworkPickupSpawner.h"

#include "engine/core/Clock.h"
#include "engine/net/NetworkManager.h"
#include "engine/scene/ObjectTemplate.h"

namespace Zolvan {

void NetworkPickupSpawner::OnFrame()
{
    if (!IsServer() || (current && current->IsSpawned()))
        return;
    // The delay counts from the first frame that misses the pickup: gone at 20, replaced at 30.
    if (!spawnAt)
        spawnAt = Clock::Game() + respawnDelay;
    if (Clock::Game() < *spawnAt)
        return;

    spawnAt.reset();
    SceneObject& pickup = pickupTemplate->Instantiate(Object().GetScene(), Object().WorldPose());
    current = pickup.Get<NetworkObject>();
    Network()->Server().Spawn(pickup);
}

void NetworkPickupSpawner::OnServerStarted()
{
    current = nullptr;
    // Due at once, so the first pickup skips the delay.
    spawnAt = Clock::Game();
}

void NetworkPickupSpawner::OnServerStopped()
{
    current = nullptr;
    spawnAt.reset();
}

} // namespace Zolvan
