/*
 * Covers the view with square pictures painted at the scale the surface now has. Refresh runs in a
 * set order: it drops tiles that are out of view or stale, adds those that are missing, and drops
 * tiles of another size once all pictures are built. Then it has the remaining graphics rebuild
 * their meshes. The steps share the tiles list, where an entry ties an area to its picture and to
 * the object that draws it.
 */
#include "hud/map/CityMapTiles.h"

#include "engine/render/Texture.h"
#include "game/shared/UiKit.h"
#include "hud/map/CityMapSurface.h"
#include "hud/map/CityNavigation.h"

#include <algorithm>
#include <cmath>

namespace Zolvan {
namespace {

constexpr int TilePixels = 384;
/// Tiles come in this many sizes from one to its double.
constexpr float SizesPerOctave = 2;
/// A picture still looks sharp when it is enlarged by this much.
constexpr float MostEnlargement = 1.2f;

class TileGraphic final : public UiGraphic {
public:
    Ref<CityMapSurface> surface;
    Rect area;
    std::shared_ptr<Texture> picture;

    std::shared_ptr<Texture> MainTexture() const override { return picture; }

private:
    void BuildMesh(UiMesh& mesh, const Rect&) override { surface->AddPicture(mesh, area); }
};

} // namespace

template <class Filter>
void CityMapTiles::Drop(Filter unwanted)
{
    std::erase_if(tiles, [&](const Tile& tile) {
        if (!unwanted(tile))
            return false;
        if (tile.object)
            tile.object->Destroy();
        return true;
    });
}

void CityMapTiles::Refresh()
{
    const float size = ActiveAndEnabled() ? WantedSize() : 0;
    if (size == 0)
        return Drop([](const Tile&) { return true; });

    // Clipping to the world's bounds keeps Cover from asking for pictures of areas wholly outside
    // the city.
    const Rect view = surface->View().Intersection(surface->owner->atlas->worldBounds);
    const auto current = [size](const Tile& tile) { return tile.area.width == size; };
    // Back at the scale of the tiles beneath, those over them have to go.
    const bool returned =
        !tiles.empty() && !current(tiles.back()) && std::ranges::any_of(tiles, current);
    Drop([&](const Tile& tile) {
        return !tile.area.Overlaps(view) ||
               (!current(tile) && (returned || !tile.picture->Built()));
    });
    Cover(view, size);
    // Unbuilt tiles of other sizes went in the first drop, so this waits for the new ones only.
    if (std::ranges::all_of(tiles, [](const Tile& tile) { return tile.picture->Built(); }))
        Drop(std::not_fn(current));

    // BuildMesh places a picture through the surface, so a tile that stays needs a new mesh too
    // once the surface has moved.
    for (const Tile& tile : tiles)
        tile.object->Require<TileGraphic>().Invalidate();
}

void CityMapTiles::OnDisabled()
{
    Drop([](const Tile&) { return true; });
}

float CityMapTiles::WantedSize() const
{
    const auto& atlas = surface->owner->atlas;
    if (!atlas || !atlas->tilePicture)
        return 0;
    const float metresPerPixel =
        surface->UnitsPerPixel() / surface->Frame().Placement().PixelsPerUnit();
    const float coarsest = metresPerPixel * MostEnlargement;
    if (coarsest >= (surface->UseDetail() ? atlas->detailGrain : atlas->worldGrain))
        return 0;
    // Rounding down keeps the grain at or below the coarsest allowed. At 0.5 metres per pixel
    // coarsest is 0.6, its log2 is about -0.74, the step below is -1, and the tile becomes 0.5 *
    // 384 = 192 metres wide.
    const float octaves = std::floor(std::log2(coarsest) * SizesPerOctave) / SizesPerOctave;
    // Whole metres keep the corners exact, so that tiles can be found again by plain equality.
    return std::floor(std::exp2(octaves) * TilePixels);
}

void CityMapTiles::Cover(const Rect& view, float size)
{
    // The grid is fixed to the world's origin, not to the view: with size 192 a view from -50
    // starts at -192, and a small move finds the same tiles again.
    for (float y = std::floor(view.y / size) * size; y < view.Max().y; y += size) {
        for (float x = std::floor(view.x / size) * size; x < view.Max().x; x += size) {
            const Rect area{x, y, size, size};
            if (std::ranges::find(tiles, area, &Tile::area) == tiles.end())
                Add(area);
        }
    }
}

void CityMapTiles::Add(const Rect& area)
{
    auto& graphic = UiKit::Cover(*this, "Tile").Object().Add<TileGraphic>();
    graphic.takesHits = false;
    graphic.surface = surface;
    graphic.area = area;
    graphic.picture = surface->owner->atlas->tilePicture(area, TilePixels);
    // Adding at the end keeps the newest size on top, and Refresh relies on that when it looks at
    // the last tile.
    tiles.push_back({area, graphic.picture, graphic.Object()});
}

} // namespace Zolvan
