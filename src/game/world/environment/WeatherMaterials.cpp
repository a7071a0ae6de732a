/*
 * Walks the object trees of city scenes and swaps eligible materials for weather copies. A source
 * material has one copy, shared by the renderers that use it. The list a renderer had before is
 * kept in `originals`, and the destructor hands it back. Scenes that are already loaded are bound
 * at construction and later ones by subscription, while an unload discards records whose renderer
 * is gone.
 */
#include "game/world/environment/WeatherMaterials.h"

#include "engine/net/NetworkObject.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scenes.h"
#include "game/economy/lifestyle/CityInterior.h"
#include "game/population/boats/RiverBoatTraffic.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/session/connection/WorldSession.h"
#include "game/world/environment/CitySurfaceDetail.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/streaming/WorldChunkManifest.h"

namespace Zolvan {
namespace {

/// Renderers whose names contain one of these are not out in the weather, or are water.
constexpr std::string_view UnweatheredNames[] = {"Interior", "Water", "Kazanka"};

bool Lists(const MaterialList& list, const std::shared_ptr<Material>& material)
{
    // Shared pointers compare by address, so another material with the same contents does not
    // match.
    return std::ranges::find(list, material) != list.end();
}

/// Interiors and whatever moves keep their materials, with everything below them.
bool KeepsItsLook(const SceneObject& object)
{
    return object.Get<CityInterior>() || object.Get<NetworkObject>() ||
           object.Get<AmbientCitizen>() || object.Get<CityBusVisual>() ||
           object.Get<RiverBoatTraffic>();
}

} // namespace

WeatherMaterials::WeatherMaterials(const WorldClimate& climate) : climate(climate)
{
    for (const Ref<Scene>& scene : Scenes::All())
        BindScene(*scene);
    Scenes::Loaded().Subscribe(*this, &WeatherMaterials::BindScene);
    Scenes::Unloaded().Subscribe(*this, &WeatherMaterials::Prune);
}

WeatherMaterials::~WeatherMaterials()
{
    for (Original& original : originals) {
        // The renderer may have been destroyed since it was bound.
        if (original.renderer)
            original.renderer->materials = std::move(original.materials);
    }
}

void WeatherMaterials::BindScene(Scene& scene)
{
    const bool city = scene.Name().starts_with(WorldChunkManifest::ScenePrefix) ||
                      scene.Name() == WorldSession::MainMap;
    if (!city || !scene.IsLoaded())
        return;
    for (SceneObject* root : scene.Roots())
        BindBelow(*root);
}

void WeatherMaterials::BindBelow(SceneObject& object)
{
    if (KeepsItsLook(object))
        return;

    const auto named = [&](std::string_view word) {
        return object.Name().find(word) != std::string::npos;
    };
    const Ref<MeshRenderer> renderer = object.Get<MeshRenderer>();
    // A listed name spares only this renderer. The walk still goes on to its children, unlike
    // after `KeepsItsLook`.
    if (renderer && std::ranges::none_of(UnweatheredNames, named))
        Bind(*renderer);
    for (SceneObject* child : object.Children())
        BindBelow(*child);
}

void WeatherMaterials::Bind(MeshRenderer& renderer)
{
    // Only a list that differs from the previous one is worked out again. Both remembered lists
    // start empty, so a renderer without materials is left alone from the start.
    if (renderer.materials != lastList) {
        lastList = renderer.materials;
        lastSwapped = lastList;
        for (std::shared_ptr<Material>& material : lastSwapped) {
            // The lookup comes first so that a material seen before gets its existing copy.
            // Whatever is neither known nor eligible, null included, keeps its slot unchanged.
            if (const auto known = copies.find(material); known != copies.end())
                material = known->second;
            else if (Eligible(material))
                material = CopyOf(material);
        }
    }
    // Only renderers whose list really changes are recorded. The exchange installs the new list
    // and returns the old one for the record.
    if (lastSwapped != lastList)
        originals.push_back({renderer, std::exchange(renderer.materials, lastSwapped)});
}

bool WeatherMaterials::Eligible(const std::shared_ptr<Material>& material) const
{
    if (!material || material->GetFloat("_Mode") != 0)
        return false;
    // This shader qualifies only for materials listed as leaves or ground; the two shaders below
    // need no listing.
    if (material->ShaderName() == Shaders::ComicSurface)
        return Lists(climate.leafMaterials, material) || Lists(climate.groundMaterials, material);
    return material->ShaderName() == Shaders::Standard ||
           material->ShaderName() == Shaders::SeasonSurface;
}

const std::shared_ptr<Material>& WeatherMaterials::CopyOf(const std::shared_ptr<Material>& source)
{
    const std::shared_ptr<Material> copy = source->Copy(source->Name() + " (weather runtime)");
    copy->SetShader(*climate.surfaceShader);
    CitySurfaceDetail::Apply(source, *copy);
    // The flags become 1 or 0. They are looked up by `source` because the lists match by identity
    // and the new copy is in none of them.
    copy->SetFloat("_Windows", Lists(climate.windowMaterials, source));
    copy->SetFloat("_Vegetation", Lists(climate.leafMaterials, source));
    copy->SetFloat("_Ground", Lists(climate.groundMaterials, source));
    // The returned reference points into the map and stays valid when later insertions rehash it.
    return copies[source] = copy;
}

void WeatherMaterials::Prune(Scene&)
{
    // Keeps records of unloaded scenes from piling up. The copies stay, ready for a scene that
    // uses the same source material.
    std::erase_if(originals, [](const Original& original) { return !original.renderer; });
}

} // namespace Zolvan
