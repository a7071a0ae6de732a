/*
 * Parks one vehicle for each marker under the spawner's object that has a template, once per run
 * of the server. Changes in the server's state drive it: a start launches the routine, a stop
 * cancels it and clears the count. The routine waits until the streamed world is ready, then
 * creates, initializes and spawns the vehicles in a single pass.
 */
#include "game/characters/vehicles/VehicleSpawner.h"

#include "engine/core/Log.h"
#include "engine/net/NetworkManager.h"
#include "engine/scene/ObjectTemplate.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include <algorithm>

namespace Zolvan {

void VehicleSpawner::OnStarted()
{
    manager = NetworkManager::Active();
    if (!manager)
        return;
    manager->Server().StateChanged.Subscribe(*this, &VehicleSpawner::FollowServer);
    // The server may have started before the subscription, so its present state takes the same
    // path; `begun` keeps a repeated start from launching a second fleet.
    FollowServer(manager->Server().State());
}

void VehicleSpawner::FollowServer(ConnectionState state)
{
    if (state == ConnectionState::Stopped) {
        StopRoutines();
        begun = false;
        spawnedCount = 0;
    } else if (state == ConnectionState::Started && !std::exchange(begun, true)) {
        Run(SpawnFleet());
    }
}

Routine VehicleSpawner::SpawnFleet()
{
    const auto streamer = Get<WorldChunkStreamer>();
    while (streamer && !streamer->ServerReady())
        co_await NextFrame();
    // The wait can last many frames, during which the server may have left the started state.
    if (!manager->Server().Started())
        co_return;

    auto markers = Object().GetAllInChildren<VehicleSpawnPoint>();
    std::ranges::sort(markers, {}, [](const auto& marker) { return marker->stableId; });
    for (const auto& marker : markers) {
        const auto& recipe = marker->templateOverride ? marker->templateOverride : vehicleTemplate;
        if (!recipe) {
            Log::Warning("No vehicle template for the parking place {}", marker->stableId);
            continue;
        }
        SceneObject& vehicle =
            recipe->Instantiate(Object().GetScene(), marker->Object().WorldPose());
        // The marker's data goes in before the vehicle is handed to the network.
        vehicle.Require<NetworkVehicle>().InitializeSpawn(*marker);
        manager->Server().Spawn(vehicle);
        ++spawnedCount;
    }
    Log::Info("ZOLVAN_VEHICLES_SPAWNED {}", spawnedCount);
}

} // namespace Zolvan
