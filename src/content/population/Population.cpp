/*
 * Fills a city scene with its population by walking one fixed table. Each row of Placements pairs
 * a scene name with a function, and AddPopulation turns the matching rows into steps of the plan,
 * in table order. A step calls its function on the scene's first root, so that root has to exist
 * by then.
 */
#include "content/population/Population.h"

#include "content/city/CityMap.h"
#include "content/population/animals/Animals.h"
#include "content/population/boats/Boats.h"
#include "content/population/citizens/Crowds.h"
#include "content/population/transit/Buses.h"
#include "content/population/transit/Metro.h"
#include "engine/scene/Scene.h"
#include "engine/scene/ScenePlan.h"

namespace Zolvan {
namespace {

struct Placement {
    std::string_view scene; ///< Empty for every scene.
    void (*add)(SceneObject& root);
};

// Gives a function that also takes a number the one-argument form the table stores. A plain
// function pointer can't carry the number, so it is a template argument.
template <void (*Add)(SceneObject&, int), int Number>
void Section(SceneObject& root)
{
    Add(root, Number);
}

const Placement Placements[] = {
    {CityMap::SceneName, Crowds::AddLivingDistrict},
    {CityMap::SceneName, Crowds::AddServiceStaff},
    {CityMap::SceneName, Crowds::AddClothingStand},
    {CityMap::SceneName, Buses::AddFleet},
    {CityMap::SceneName, AddMetro},
    {CityMap::SceneName, AddPleasureBoats},

    {"Chunk_Suyumbike", Crowds::AddTowerVisitors},
    {"Chunk_Embankment", AddVessels},
    {"Chunk_Profsoyuznaya_0", Section<Crowds::AddProfsoyuznayaByDay, 0>},
    {"Chunk_Profsoyuznaya_0", Section<Crowds::AddProfsoyuznayaByNight, 0>},
    {"Chunk_Profsoyuznaya_1", Section<Crowds::AddProfsoyuznayaByDay, 1>},
    {"Chunk_Profsoyuznaya_1", Section<Crowds::AddProfsoyuznayaByNight, 1>},
    {"Chunk_Profsoyuznaya_2", Section<Crowds::AddProfsoyuznayaByDay, 2>},
    {"Chunk_Profsoyuznaya_2", Section<Crowds::AddProfsoyuznayaByNight, 2>},
    {"Chunk_Baumana_0", Section<Crowds::AddBaumana, 0>},
    {"Chunk_Baumana_1", Section<Crowds::AddBaumana, 1>},
    {"Chunk_Baumana_2", Section<Crowds::AddBaumana, 2>},
    {"Chunk_Bulak", Buses::AddStops},
    {"Chunk_Technopark", Crowds::AddRobots},
    {"Chunk_Technopark", Buses::AddShuttle},

    {{}, Crowds::AddVisitors},
    {{}, AddAnimals},
};

} // namespace

void AddPopulation(ScenePlan& plan, std::string_view sceneName)
{
    for (const Placement& placement : Placements) {
        // Names have to match exactly. "Chunk_Technopark" gets four steps: AddRobots, AddShuttle,
        // AddVisitors and AddAnimals. A step refers to its row, which stays valid because the
        // table is static.
        if (placement.scene.empty() || placement.scene == sceneName)
            plan.Add([&placement](Scene& scene) { placement.add(*scene.Roots().front()); });
    }
}

} // namespace Zolvan
