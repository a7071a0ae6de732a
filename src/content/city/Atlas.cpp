/*
 * Builds a city map from a list of named places and from pictures painted at several scales.
 * MakeAtlas gathers the places at once through Places, but wraps each picture in a recipe that
 * makes a Sheet and paints it when it is needed. A Sheet chooses its level of detail by the metres
 * that one pixel covers, collects the footprints that touch its area, and fills them use by use,
 * so that later layers cover earlier ones.
 */
#include "content/city/Atlas.h"

#include "content/city/CityMap.h"
#include "content/city/Infill.h"
#include "content/city/ParkingSites.h"
#include "content/city/Survey.h"
#include "content/city/land/Terrain.h"
#include "content/city/places/OldStreets.h"
#include "content/conflict/CityConflict.h"
#include "content/economy/Catalogs.h"
#include "content/economy/places/CourierRoutes.h"
#include "content/economy/places/Courts.h"
#include "content/kit/Noise.h"
#include "content/kit/Painter.h"
#include "content/population/citizens/Crowds.h"
#include "content/population/transit/Metro.h"
#include "engine/render/Texture.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/WorldArtDirection.h"
#include "hud/map/CityMapAtlas.h"

#include <algorithm>
#include <cmath>

namespace Zolvan {
namespace {

// 2600 by 3900 metres, which at DetailGrain comes to 1733 by 2600 pixels.
constexpr Rect DetailBounds = Rect::Between({-800, -3100}, {1800, 800});

// Metres to a pixel.
constexpr float WorldGrain = 25;
constexpr float DetailGrain = 1.5f;
// A sheet's grain is held against these two limits. The world picture at 25 shows whole blocks,
// the detail picture at 1.5 shows houses without wall lines, and a grain of 1 shows both houses
// and walls.
constexpr float CoarsestWithHouses = 4.5f;
constexpr float CoarsestWithWalls = 1.1f;

// Dark, so that the light markers and labels stand out.
constexpr Color Lawn = Color::Hex(0x27403a);
constexpr Color Park = Color::Hex(0x2b5240);
constexpr Color Hill = Color::Hex(0x2f4d3f);
constexpr Color Paved = Color::Hex(0x56636a);
constexpr Color Road = Color::Hex(0x87949c);
constexpr Color Arterial = Color::Hex(0xb09a68);
constexpr Color Built = Color::Hex(0x5a534e);
constexpr Color Wall = Color::Hex(0x9a8d7e);
constexpr Color Water = Color::Hex(0x1f5578);

const CityMapPlace Sights[]{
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
    {"Северная армейская база", CivicLocations::Recruit.XZ()},
    {"Южная армейская база", CivicLocations::Supply.XZ()},
    {"Изолятор 407", CivicLocations::Release.XZ()},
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

/// All that the game sends players to by name, each where it is used.
std::vector<CityMapPlace> Places()
{
    // These and the parking sites go in without a search for duplicates, and keep the default
    // value of local.
    std::vector<CityMapPlace> places(std::begin(Sights), std::end(Sights));
    for (const ParkingSite& site : ParkingSites())
        places.push_back({site.title, site.spot.position.XZ(), site.id});

    // A title that is already listed keeps its first position, so the order of the calls matters.
    // place_suyumbike arrives under the title that the tower has in Sights: no second marker is
    // made, and the first one takes the journal's title as its alias. A new title is appended and
    // flagged local.
    const auto add = [&](const CityMapPlace& place) {
        const auto marked = std::ranges::find(places, place.title, &CityMapPlace::title);
        if (marked == places.end())
            places.emplace_back(place).local = true;
        else if (!place.alias.empty())
            marked->alias = place.alias;
    };
    std::ranges::for_each(MetroPlaces(), add);
    for (const CityVenue& venue : CityVenues()->venues)
        add({venue.title, venue.entrance.XZ()});
    for (const LivingPlace& bank : CityLivingPlaces()->banks)
        add({bank.title, bank.point.XZ()});
    if (WorldArtDirection::ShowsImplants())
        add({"Мастерская имплантов", NetworkProgression::CyberClinic.XZ()});
    add({"Моя квартира", NetworkHousing::Entrance.XZ()});
    add({"Магазин одежды", Crowds::ClothingStandPoint.XZ()});
    add({"Склад кофе", BusinessEconomy::Warehouse.XZ()});
    add({"Юридическое бюро", CivicLocations::LegalDesk.XZ()});
    add({"Курьер", PlazaCourierPoint.XZ()});
    add({"Кремль", {0, -97}});
    add({"Профсоюзная", OldStreets::Links[1].back()});
    add({"Старт пятничного спринта", NetworkProgression::EventRaceRoute.front().XZ()});
    std::ranges::for_each(SportCourtPlaces(), add);
    std::ranges::for_each(WeaponVendorPlaces(), add);
    std::ranges::for_each(CityMap::DestinationPlaces(), add);
    for (const LivingPlace& stand : CityLivingPlaces()->care)
        add({stand.title, stand.point.XZ()});
    return places;
}

/// Paints an area of the map, as finely as its scale allows.
class Sheet {
public:
    Sheet(const Rect& area, float metresPerPixel)
        : area(area), pixel(metresPerPixel),
          painter(Math::RoundToInt(area.width / pixel), Math::RoundToInt(area.height / pixel), Lawn,
                  area.Min(), area.Max())
    {
    }

    Bitmap Paint()
    {
        Take(Survey());
        // On a coarse sheet the blocks are painted straight away and lie under all surveyed
        // footprints. On a finer one the planned footprints join the surveyed ones and are painted
        // with them, use by use.
        if (pixel > CoarsestWithHouses)
            PaintBlocks();
        else
            Take(Infill::Plan(Blocks()));

        // Parks lie under the water, and bridges over it.
        PaintUse(LandUse::Park, Park);
        painter.Fill(Terrain::HillOutline(), Hill);
        for (const Terrain::Water& water : Terrain::Waters())
            painter.Fill(water.shore, Water);
        PaintUse(LandUse::Paved, Paved);
        PaintUse(LandUse::Footway, Paved);
        PaintUse(LandUse::Road, Road);
        if (pixel <= CoarsestWithWalls)
            PaintWalls();
        PaintUse(LandUse::Building, Built);
        return painter.Finish();
    }

private:
    /// The whole blocks that reach into the area, with their streets.
    Rect Blocks() const
    {
        const Vec2 origin = Terrain::Extent.Min();
        // Floor steps down to the corner of the block that holds the point, even for a point
        // before the origin. Points 2.3 and 4.1 blocks along give 2 and 4, and the block added at
        // the far end makes the range 2 to 5.
        const auto corner = [&](Vec2 point) {
            const Vec2 blocks = (point - origin) / Infill::BlockSize;
            return origin + Vec2{std::floor(blocks.x), std::floor(blocks.y)} * Infill::BlockSize;
        };
        // The margin brings in a block when only its bordering street reaches into the area. The
        // intersection then drops what lies outside the terrain.
        const Rect reach = area.Grown(Infill::RoadWidthAt(0));
        return Terrain::Extent.Intersection(Rect::Between(
            corner(reach.Min()), corner(reach.Max()) + Vec2::One * Infill::BlockSize));
    }

    void Take(const std::vector<Footprint>& claims)
    {
        // The margin is needed because a wall line reaches 1.2 pixels out of its building, and can
        // show where the building itself does not.
        const Rect reach = area.Grown(2 * pixel);
        std::ranges::copy_if(claims, std::back_inserter(footprints),
                             [&](const Footprint& claim) { return claim.bounds.Overlaps(reach); });
    }

    /// Too coarse for single houses: a block is one tone.
    void PaintBlocks()
    {
        const Rect blocks = Blocks();
        for (float z = blocks.y; z < blocks.Max().y; z += Infill::BlockSize) {
            for (float x = blocks.x; x < blocks.Max().x; x += Infill::BlockSize) {
                const float density = 0.5f + 0.25f * Noise::White(int(x), int(z));
                const bool park = Infill::QuarterAt({x, z}) == Infill::Quarter::Park;
                painter.Rectangle({x, z}, Vec2{x, z} + Vec2::One * Infill::BlockSize,
                                  park ? Park : Lerp(Lawn, Built, density));
            }
        }
        // Widths are in metres: at 25 metres to a pixel, 26 comes to about one pixel and 13 to
        // half of one. A street is arterial when it is as wide as the one at distance 0.
        const auto street = [&](Vec2 from, Vec2 to, float distance) {
            const bool arterial = Infill::RoadWidthAt(distance) == Infill::RoadWidthAt(0);
            // Faint, or the grid would drown the water and the woods.
            painter.Line(from, to, arterial ? 26 : 13,
                         arterial ? Lerp(Lawn, Arterial, 0.6f) : Lerp(Lawn, Road, 0.45f));
        };
        // The distance runs from the edge of the terrain and not of this sheet, so that a street
        // has the same rank on every sheet.
        for (float x = blocks.x; x < blocks.Max().x; x += Infill::BlockSize)
            street({x, blocks.y}, {x, blocks.Max().y}, x - Terrain::Extent.x);
        for (float z = blocks.y; z < blocks.Max().y; z += Infill::BlockSize)
            street({blocks.x, z}, {blocks.Max().x, z}, z - Terrain::Extent.y);
    }

    void PaintUse(LandUse use, Color ink)
    {
        for (const Footprint& footprint : footprints) {
            if (footprint.use == use)
                painter.Fill(footprint.plan, ink);
        }
    }

    /// The buildings are painted over the inner half of each line.
    void PaintWalls()
    {
        for (const auto& [use, plan, bounds] : footprints) {
            for (size_t i = 0; use == LandUse::Building && i < plan.size(); ++i)
                painter.Line(plan[i], plan[(i + 1) % plan.size()], 2.4f * pixel, Wall);
        }
    }

    // The area and the pixel size stand before the painter because members are initialised in this
    // order, and the painter's dimensions are computed from pixel.
    Rect area;
    float pixel; ///< In metres.
    Painter painter;
    std::vector<Footprint> footprints;
};

// The recipe holds copies of the area and the grain, because it can run after the caller's own
// values are gone.
std::shared_ptr<Texture> Picture(std::string name, const Rect& area, float metresPerPixel,
                                 TextureFilter filter)
{
    return Texture::FromRecipe(std::move(name), [=] { return Sheet(area, metresPerPixel).Paint(); },
                               {filter, TextureWrap::Clamp});
}

} // namespace

std::shared_ptr<CityMapAtlas> MakeAtlas()
{
    using enum TextureFilter;
    auto atlas = std::make_shared<CityMapAtlas>();
    atlas->texture = Picture("CityMap", Terrain::Extent, WorldGrain, Trilinear);
    atlas->detailTexture = Picture("CityMapDetail", DetailBounds, DetailGrain, Trilinear);
    // The grain follows from the width. At 256 pixels, a tile 2048 metres wide has a grain of 8
    // and shows blocks, one of 1024 has 4 and shows houses, and one of 256 has 1 and shows walls
    // as well.
    atlas->tilePicture = [](const Rect& area, int pixels) {
        return Picture("CityMapTile", area, area.width / pixels, Bilinear);
    };
    atlas->worldGrain = WorldGrain;
    atlas->detailGrain = DetailGrain;
    atlas->worldBounds = Terrain::Extent;
    atlas->detailBounds = DetailBounds;
    atlas->places = Places();
    return atlas;
}

} // namespace Zolvan
