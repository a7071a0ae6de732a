#include "content/city/Atlas.h"

#include "content/city/CityChunks.h"
#include "content/city/Infill.h"
#include "content/city/ParkingSites.h"
#include "content/city/Survey.h"
#include "content/city/land/Terrain.h"
#include "content/kit/Noise.h"
#include "content/kit/Painter.h"
#include "engine/render/Texture.h"
#include "game/hud/map/CityMapAtlas.h"

namespace Zolvan {
namespace {

constexpr Rect DetailBounds = Rect::Between({-800, -3100}, {1800, 800});
constexpr float WorldMetresPerPixel = 12.5f;
constexpr float DetailMetresPerPixel = 1.3f;

// Dark, so that the light markers and labels stand out.
constexpr Color Lawn = Color::Hex(0x27403a);
constexpr Color Park = Color::Hex(0x2b5240);
constexpr Color Hill = Color::Hex(0x2f4d3f);
constexpr Color Paved = Color::Hex(0x56636a);
constexpr Color Road = Color::Hex(0x87949c);
constexpr Color Arterial = Color::Hex(0xb09a68);
constexpr Color Built = Color::Hex(0x5a534e);
constexpr Color Water = Color::Hex(0x1f5578);

const CityMapPlace Places[]{
    {"Сююмбике", {24, 272}},
    {"Кул-Шариф", {0, 32}},
    {"Дворец земледельцев", {425, 267}},
    {"Набережная", {360, 534}},
    {"Площадь встреч", {1035, -1195}},
    {"Миллениум", {2460, 930}},
    {"Камала • новый", {1513, -3033}},
    {"Булак", {540, -1200}},
    {"Чаша", {192.804, 1641.61}},
    {"Зоопарк", {2050, -3970}},
    {"Северная армейская база", {-3631.81, 5619.12}},
    {"Южная армейская база", {4270.4, -7303.08}},
    {"Изолятор 407", {6693.77, -933.28}},
    {"Атмосфера", {2225, 3825}},
    {"Беседа", {-2525, 4325}},
    {"Барселона", {3475, -7300}},
    {"Литл Токио", {5725, -4175}},
    {"Art City", {3850, 2200}},
    {"Центральный район", {500, -200}},
    {"Заречный район", {1500, 3000}},
    {"Северный район", {-3000, 9000}},
    {"Западный район", {-7000, -1500}},
    {"Восточный район", {8000, -2500}},
    {"Южный район", {5000, -12000}},
};

Painter Canvas(const Rect& area, float metresPerPixel)
{
    return {Math::RoundToInt(area.width / metresPerPixel),
            Math::RoundToInt(area.height / metresPerPixel), Lawn, area.Min(), area.Max()};
}

void PaintUse(Painter& painter, const std::vector<Footprint>& footprints, LandUse use, Color ink)
{
    for (const Footprint& footprint : footprints) {
        if (footprint.use == use)
            painter.Fill(footprint.plan, ink);
    }
}

/// Parks lie under the water, and bridges over it.
void PaintLand(Painter& painter, const std::vector<Footprint>& footprints)
{
    PaintUse(painter, footprints, LandUse::Park, Park);
    painter.Fill(Terrain::HillOutline(), Hill);
    for (const Terrain::Water& water : Terrain::Waters())
        painter.Fill(water.shore, Water);
    PaintUse(painter, footprints, LandUse::Paved, Paved);
    PaintUse(painter, footprints, LandUse::Footway, Paved);
    PaintUse(painter, footprints, LandUse::Road, Road);
    PaintUse(painter, footprints, LandUse::Building, Built);
}

/// Too coarse for single houses: a block is one tone.
Bitmap PaintWorld()
{
    const Rect& city = Terrain::Extent;
    Painter painter = Canvas(city, WorldMetresPerPixel);
    for (float z = city.y; z < city.Max().y; z += Infill::BlockSize) {
        for (float x = city.x; x < city.Max().x; x += Infill::BlockSize) {
            const float density = 0.5f + 0.25f * Noise::White(int(x), int(z));
            const bool park = Infill::QuarterAt({x, z}) == Infill::Quarter::Park;
            painter.Rectangle({x, z}, Vec2{x, z} + Vec2::One * Infill::BlockSize,
                              park ? Park : Lerp(Lawn, Built, density));
        }
    }
    const auto street = [&](Vec2 from, Vec2 to, float distance) {
        const bool arterial = Infill::RoadWidthAt(distance) == Infill::RoadWidthAt(0);
        // Faint, or the grid would drown the water and the woods.
        painter.Line(from, to, arterial ? 26 : 13,
                     arterial ? Lerp(Lawn, Arterial, 0.6f) : Lerp(Lawn, Road, 0.45f));
    };
    for (float x = city.x; x < city.Max().x; x += Infill::BlockSize)
        street({x, city.y}, {x, city.Max().y}, x - city.x);
    for (float z = city.y; z < city.Max().y; z += Infill::BlockSize)
        street({city.x, z}, {city.Max().x, z}, z - city.y);
    PaintLand(painter, Survey());
    return painter.Finish();
}

Bitmap PaintDetail()
{
    std::vector<Footprint> footprints = Survey();
    for (const CityChunk& chunk : CityChunks()) {
        if (!chunk.filled || !chunk.area.Overlaps(DetailBounds))
            continue;
        Site site;
        Infill::Build(site, chunk.area);
        footprints.insert(footprints.end(), site.Footprints().begin(), site.Footprints().end());
    }
    Painter painter = Canvas(DetailBounds, DetailMetresPerPixel);
    PaintLand(painter, footprints);
    return painter.Finish();
}

} // namespace

std::shared_ptr<CityMapAtlas> MakeAtlas()
{
    constexpr TextureSampling Sampling{TextureFilter::Trilinear, TextureWrap::Clamp};
    auto atlas = std::make_shared<CityMapAtlas>();
    atlas->texture = Texture::FromRecipe("CityMap", PaintWorld, Sampling);
    atlas->detailTexture = Texture::FromRecipe("CityMapDetail", PaintDetail, Sampling);
    atlas->worldBounds = Terrain::Extent;
    atlas->detailBounds = DetailBounds;
    atlas->places.assign(std::begin(Places), std::end(Places));
    for (const ParkingSite& site : ParkingSites())
        atlas->places.push_back({site.title, site.spot.position.XZ(), site.id});
    return atlas;
}

} // namespace Zolvan
