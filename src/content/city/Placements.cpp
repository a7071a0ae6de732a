#include "content/city/Placements.h"

#include "content/city/CityMap.h"
#include "content/conflict/CityConflict.h"
#include "content/economy/places/CityServices.h"
#include "content/economy/places/CoffeeSite.h"
#include "content/economy/places/CourierRoutes.h"
#include "content/economy/places/Courts.h"
#include "content/population/Population.h"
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

/// `index` is the venue's place in the catalog.
auto VenueInterior(int index)
{
    return [index](SceneObject& root) { AddVenueInterior(root, index); };
}

const std::vector<Placement>& Placements()
{
    static const std::vector<Placement> placements{
        // The map scene, which is never unloaded and holds every networked object
        {CityMap::SceneName, CityMap::AddDestinations},
        {CityMap::SceneName, AddWorldEnvironment},
        {CityMap::SceneName, AddParkedVehicles},
        {CityMap::SceneName, AddIncidents},
        {CityMap::SceneName, AddWeaponVendors},
        {CityMap::SceneName, AddTrainingDummies},
        {CityMap::SceneName, AddCityCourierRoute},
        {CityMap::SceneName, AddSportCourts},
        {CityMap::SceneName, AddCashMachines},

        // Chunks, by id
        {"Chunk_South_Avenue", AddCoffeeSite},
        {"Chunk_South_Avenue", AddWarehouseKeeper},
        {"Chunk_CityZoo", AddZooStands},
        {"Chunk_South_Avenue", VenueInterior(0)},
        {"Chunk_Far_Road", VenueInterior(1)},
        {"Chunk_South_Avenue", VenueInterior(2)},
        {"Chunk_Profsoyuznaya_1", VenueInterior(3)},
        {"Chunk_Baumana_1", VenueInterior(4)},
        {"Chunk_KabanNorth", VenueInterior(5)},
        {"Chunk_Tandem", VenueInterior(6)},
        {"Chunk_Growth_Landmark_parkhouse", VenueInterior(7)},
        {"Chunk_ZevudMall", VenueInterior(8)},
        {"Chunk_Embankment", VenueInterior(9)},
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
    AddPopulation(plan, sceneName);
}

} // namespace Zolvan
