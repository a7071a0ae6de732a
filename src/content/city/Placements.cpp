#include "content/city/Placements.h"

#include "content/city/CityMap.h"
#include "content/conflict/CityConflict.h"
#include "content/vehicles/ParkedVehicles.h"
#include "content/world/Climate.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/ScenePlan.h"

#include <functional>
#include <vector>

namespace Zolvan {
namespace {

/// `add` runs on the main thread as one step, after the scene's own geometry. It is given the
/// scene's root, which stands at the world's origin; in the map scene that is the `WorldMap`.
struct Placement {
    std::string_view scene;
    std::function<void(SceneObject& root)> add;
};

const std::vector<Placement>& Placements()
{
    static const std::vector<Placement> placements{
        // The map scene, which is never unloaded and holds every networked object
        {CityMap::SceneName, CityMap::AddDestinations}, {CityMap::SceneName, AddWorldEnvironment},
        {CityMap::SceneName, AddParkedVehicles},        {CityMap::SceneName, AddIncidents},
        {CityMap::SceneName, AddWeaponVendors},         {CityMap::SceneName, AddTrainingDummies},

        // Chunks, by id
    };
    return placements;
}

} // namespace

void AddPlacements(ScenePlan& plan, std::string_view sceneName)
{
    for (const Placement& placement : Placements()) {
        if (placement.scene == sceneName)
            plan.Add([&placement](Scene& scene) { placement.add(*scene.Roots().front()); });
    }
}

} // namespace Zolvan
