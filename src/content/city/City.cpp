/*
 * Makes the city loadable by name. RegisterCity registers a plan for the map scene and one for
 * each chunk, and a maker for the atlas and for the surface catalog. A chunk's plan gathers its
 * authored place and its generated blocks in one Site, moves that into the scene plan, and adds
 * the placements listed under the chunk's id.
 */
#include "content/city/City.h"

#include "content/city/Atlas.h"
#include "content/city/CityChunks.h"
#include "content/city/CityMap.h"
#include "content/city/Infill.h"
#include "content/city/Placements.h"
#include "content/kit/Materials.h"
#include "content/kit/SurfacePictures.h"
#include "engine/render/Texture.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "game/world/environment/CitySurfaceCatalog.h"
#include "hud/map/CityMapAtlas.h"

namespace Zolvan {
namespace {

void PlanChunk(ScenePlan& plan, const CityChunk& chunk)
{
    Site site;
    if (chunk.place)
        chunk.place(site);
    if (chunk.filled)
        Infill::Build(site, chunk.area);
    site.MoveInto(plan, "Site");
    AddPlacements(plan, chunk.id);
}

std::shared_ptr<CitySurfaceCatalog> MakeSurfaceCatalog()
{
    const auto grain = Texture::FromRecipe("Grain", SurfacePictures::Grain);
    return std::make_shared<CitySurfaceCatalog>(
        CitySurfaceCatalog{.ceramicMaterials = {Materials::Of(Surface::Stone)},
                           .pavingMaterials = {Materials::Of(Surface::Paving)},
                           .ceramic = grain,
                           .paving = grain});
}

} // namespace

void RegisterCity()
{
    Scenes::Register(std::string(CityMap::SceneName), CityMap::Plan);
    // The reference stays valid because the chunks live in a static vector that is never changed
    // once built. The manifest uses the same id as scenePath, so the two must stay equal.
    for (const CityChunk& chunk : CityChunks())
        Scenes::Register(chunk.id, [&chunk](ScenePlan& plan) { PlanChunk(plan, chunk); });
    Resources::Register<CityMapAtlas>(std::string(CityMapAtlas::Path), MakeAtlas);
    Resources::Register<CitySurfaceCatalog>(std::string(CitySurfaceCatalog::Path),
                                            MakeSurfaceCatalog);
}

} // namespace Zolvan
