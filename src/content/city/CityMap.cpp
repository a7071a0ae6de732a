/*
 * Plans the scene that holds the parking sites, the riverside trees, the water surfaces, the spawn
 * points and the chunk streamer. Plan puts the fixtures into a Site, queues with Then the steps
 * that work on a scene object, and moves it all into the scene plan.
 */
#include "content/city/CityMap.h"

#include "content/city/CityChunks.h"
#include "content/city/ParkingSites.h"
#include "content/city/Placements.h"
#include "content/city/land/Terrain.h"
#include "content/city/places/Places.h"
#include "content/kit/Kit.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/ScenePlan.h"
#include "game/world/WaterSurface.h"
#include "game/world/WorldMap.h"
#include "game/world/streaming/WorldChunkStreamer.h"

#include <fmt/format.h>

namespace Zolvan::CityMap {
namespace {

void AddWaters(SceneObject& root)
{
    for (const Terrain::Water& water : Terrain::Waters()) {
        MeshBuilder mesh;
        for (const Outline& piece : water.pieces)
            mesh.Face(Convex::Raised(piece, Terrain::WaterLevel));
        MeshData surface = mesh.Finish();
        // One position is copied for each index, so three in a row make a triangle. This has to
        // happen before the surface is moved into the mesh.
        std::vector<Vec3> triangles;
        for (const uint32_t corner : surface.submeshes.front())
            triangles.push_back(surface.positions[corner]);

        MeshRenderer& renderer = Kit::AddMesh(
            root, water.name, Mesh::Create(water.name, std::move(surface)), {Materials::Water()});
        renderer.castShadows = false;
        renderer.Object().Add<WaterSurface>().triangles = std::move(triangles);
    }
}

void AddWorldMap(SceneObject& root)
{
    WorldMap& map = root.Add<WorldMap>();
    map.kulSharif = true;
    for (const float z : {-60.0f, -52.0f}) {
        for (const float x : {-10.0f, -4.0f, 2.0f, 8.0f}) {
            // The count before the insertion gives the number: the row at z -60 holds Spawn0 to
            // Spawn3, and the row at z -52 holds Spawn4 to Spawn7.
            const std::string name = fmt::format("Spawn{}", map.spawnPoints.size());
            map.spawnPoints.push_back(&root.CreateChild(name, {x, 0.12, z}));
        }
    }
    root.Add<WorldChunkStreamer>().manifest = CityManifest();
}

} // namespace

void Fixtures(Site& site)
{
    BuildParkingSites(site);
    Places::RiversideTrees(site);
}

void Plan(ScenePlan& plan)
{
    Site site;
    Fixtures(site);
    site.Then(AddWaters);
    site.Then(AddWorldMap);
    site.MoveInto(plan, "WorldMap");
    AddPlacements(plan, SceneName);
}

} // namespace Zolvan::CityMap
