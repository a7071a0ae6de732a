/*
 * Adds a tiling detail texture to a material when the surface catalog lists its source. Paving is
 * looked up first, so a source in both lists is treated as paving. Without a catalog or a listing
 * the target stays as it was.
 */
#include "game/world/environment/CitySurfaceDetail.h"

#include "engine/scene/Resources.h"
#include "game/world/environment/CitySurfaceCatalog.h"

#include <algorithm>

namespace Zolvan::CitySurfaceDetail {
namespace {

/// Repeats a metre.
constexpr float PavingScale = 0.7f;
// At 0.8 repeats a metre, one tile spans 1.25 metres.
constexpr float CeramicScale = 0.8f;
constexpr float Strength = 0.38f;

void AddDetail(Material& target, const std::shared_ptr<Texture>& texture, float scale)
{
    // Leaving before the keyword is set keeps the detail off in a material that has no texture for
    // it.
    if (!texture)
        return;
    target.SetKeyword("ZOLVAN_WORLD_DETAIL");
    target.SetTexture("_DetailTex", texture);
    target.SetFloat("_DetailScale", scale);
    target.SetFloat("_DetailStrength", Strength);
}

} // namespace

void Apply(const std::shared_ptr<Material>& source, Material& target)
{
    const auto catalog = Resources::Load<CitySurfaceCatalog>(CitySurfaceCatalog::Path);
    if (!catalog)
        return;
    if (std::ranges::count(catalog->pavingMaterials, source))
        AddDetail(target, catalog->paving, PavingScale);
    else if (std::ranges::count(catalog->ceramicMaterials, source))
        AddDetail(target, catalog->ceramic, CeramicScale);
}

} // namespace Zolvan::CitySurfaceDetail
