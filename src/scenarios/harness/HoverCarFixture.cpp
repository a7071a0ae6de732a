/*
 * Builds the hover car from its template in the vehicle spawner's scene and spawns it on the
 * active server, so it needs a loaded map with exactly one spawner and a running server.
 */
#include "scenarios/harness/HoverCarFixture.h"

#include "content/vehicles/VehicleTemplates.h"
#include "engine/net/NetworkManager.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Objects.h"
#include "engine/scene/Resources.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSpawner.h"

namespace Zolvan {

Ref<NetworkVehicle> SpawnHoverCar()
{
    const Pose parked{{1.625f, VehiclePhysics::LandingHeight, -160}, Quat::FromYaw(180)};
    Scene& map = Objects::FindOnly<VehicleSpawner>().Object().GetScene();
    SceneObject& car =
        Resources::Require<ObjectTemplate>(VehicleTemplates::HoverCar)->Instantiate(map, parked);
    // Instantiating makes the object in the scene; this step puts it on the network.
    NetworkManager::Active()->Server().Spawn(car);
    return car.Require<NetworkVehicle>();
}

} // namespace Zolvan
