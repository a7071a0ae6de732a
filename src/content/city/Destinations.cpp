/*
 * Keeps one set of destinations and uses it twice: AddDestinations turns them into scene objects
 * with markers, and DestinationPlaces turns them into places for the map. Dams and campuses come
 * from Landmarks, and SouthEnd and Approach bring them into the same Destination form, so that
 * both uses treat them alike. In the scene, dams, campuses and the Tandem also get a site
 * component next to the marker.
 */
#include "content/city/CityMap.h"

#include "content/city/land/Terrain.h"
#include "content/city/places/Landmarks.h"
#include "engine/scene/SceneObject.h"
#include "game/population/places/CityDestination.h"
#include "game/world/props/DamSite.h"
#include "game/world/props/TandemSite.h"
#include "game/world/props/UniversitySite.h"
#include "hud/map/CityMapAtlas.h"

namespace Zolvan::CityMap {
namespace {

struct Destination {
    // Name of the scene object. The map does not use it, and takes mapTitle or title instead.
    std::string name;
    const char* title;
    Vec3 position;
    const char* description;
    /// Where the map has it under another name.
    const char* mapTitle = nullptr;
};

// clang-format off
const Destination Sights[]{
    {"CoffeePoint", "Кофейная точка", {-47.5, 0.12, -255},
     "Прилавок в южном квартале: сюда возят заказы со склада."},
    {"place_fleet", "TANK 300 и новые машины", {32, 0, -326},
     "Стоянка новых машин на южной улице. Садитесь и поезжайте.", "Парковка · TANK 300"},
    {"place_suyumbike", "Сигнальная башня", {24, 0.05, 272},
     "Башня Сююмбике: семь ярусов красного кирпича в северной части Кремля. Заметно наклонена.",
     "Сююмбике"},
    {"place_slipway", "Спуск к воде", {640, -13.9, 536},
     "Пологий спуск в конце набережной. Здесь плавают и катаются на гидроциклах."},
    {"place_baumana", "Фонарная", {618, -13.9, -820},
     "Пешеходная улица с лавками и кафе. Лучше всего вечером, когда горят гирлянды."},
    {"place_tukay", "Площадь встреч", {1035, -13.9, -1195},
     "Встречи назначают здесь, под часами. Рядом метро и фонтаны."},
    {"place_kaban", "Южное озеро", {945, -14, -1338},
     "Отсюда вдоль берега идёт прогулочная дорожка."},
    {"place_old_kamal", "Старое здание", {815, -14, -1690},
     "Прежний дом театра под синей крышей-парусом. У берега живут утки."},
    {"place_new_kamal", "Новое здание", {1455, -14, -3036},
     "Новый театр Камала на южном берегу, похожий на ледяные цветы.", "Камала • новый"},
    {"place_koltso", "ТЦ Кольцо", {1120, -14, -1240},
     "Торговый центр с золотым кольцом у входа."},
    {"place_bulak", "Городской канал", {556, -14, -1184},
     "Канал Булак в каменных берегах. Вокруг него ходит автобус 407.", "Булак"},
    {"place_uram", "Спорт-парк", {2420, -14, 670},
     "Рампы и площадки под пролётами моста."},
    {"place_gorky", "Верхний парк", {2750, -14, 520},
     "Тихие аллеи и фонтан к востоку от моста."},
    {"place_millennium", "Речной мост", {2476, 1, 840},
     "Вантовый мост «Миллениум» с пилоном в виде буквы М. По краям есть тротуары.", "Миллениум"},
    {"place_mall", "ZevudMall", {2587, -13.9, -3298},
     "Самый большой торговый центр города: три этажа и фуд-корт."},
};
// clang-format on
const Destination Tandem{"place_tandem", "Тандем", Landmarks::TandemApproach,
                         "Торговый центр в Заречном районе."};

Destination SouthEnd(const Landmarks::Dam& dam)
{
    return {std::string("place_dam_") + dam.id,
            dam.title,
            {dam.x, Terrain::Plain, dam.south},
            "Дорога через реку, с видом на воду в обе стороны."};
}

Destination Approach(const Landmarks::Campus& campus)
{
    return {std::string("place_campus_") + campus.id, campus.title, campus.approach,
            "Учебный корпус и площадь перед ним."};
}

// Returns the new object so that the caller can put a site component beside the marker.
SceneObject& Add(SceneObject& root, const Destination& destination)
{
    SceneObject& object = root.CreateChild(destination.name, destination.position);
    auto& marker = object.Add<CityDestination>();
    marker.title = destination.title;
    marker.description = destination.description;
    return object;
}

void AddDam(SceneObject& root, const Landmarks::Dam& dam)
{
    constexpr float PointSpacing = 15;
    auto& site = Add(root, SouthEnd(dam)).Add<DamSite>();
    site.damId = dam.id;
    // Has to equal the id of the dam's row in CityChunks.cpp.
    site.chunkId = "Chunk_Dam_" + site.damId;
    site.halfWidth = Landmarks::Dam::HalfWidth;
    // The north end gets a point only when the length is a multiple of the spacing. From 500 to
    // 590 there are 7 points, and from 500 to 600 there are also 7, the last at 590.
    for (float z = dam.south; z <= dam.north; z += PointSpacing)
        site.points.push_back({dam.x, Terrain::Plain, z});
    // The 7 points from 500 to 590 give index 3, the middle one at 545. An even count gives the
    // first point past the middle: 8 points give index 4.
    site.scenicIndex = static_cast<int>(site.points.size()) / 2;
}

void AddCampus(SceneObject& root, const Landmarks::Campus& campus)
{
    auto& site = Add(root, Approach(campus)).Add<UniversitySite>();
    site.campusId = campus.id;
    // The chunk is named by the university, while campus.id goes into the object's name and
    // campusId.
    site.chunkId = std::string("Chunk_University_") + campus.university;
    site.facade = campus.Facade();
    site.forward = Vec3::Back;
}

} // namespace

void AddDestinations(SceneObject& root)
{
    SceneObject& all = root.CreateChild("Destinations");
    for (const Destination& sight : Sights)
        Add(all, sight);
    for (const Landmarks::Dam& dam : Landmarks::Dams)
        AddDam(all, dam);
    for (const Landmarks::Campus& campus : Landmarks::Campuses)
        AddCampus(all, campus);

    // Kept out of Sights because it needs a TandemSite as well as the marker.
    auto& tandem = Add(all, Tandem).Add<TandemSite>();
    tandem.facade = Landmarks::TandemFacade;
    tandem.forward = Vec3::Back;
}

std::vector<CityMapPlace> DestinationPlaces()
{
    std::vector<CityMapPlace> places;
    const auto add = [&](const Destination& destination) {
        const Vec2 at = destination.position.XZ();
        // With a mapTitle, the map's name becomes the title and the journal's name the alias, by
        // which Places in Atlas.cpp can match it to a marker that it already has. place_new_kamal
        // is matched in this way, and its marker stays at (1513, -3033) instead of a second one
        // appearing at (1455, -3036).
        if (destination.mapTitle)
            places.push_back(
                {.title = destination.mapTitle, .position = at, .alias = destination.title});
        else
            places.push_back({destination.title, at});
    };
    std::ranges::for_each(Sights, add);
    // The projection turns each dam into a Destination before add sees it, as the next line does
    // for campuses, so the map gets the same titles and positions as the scene markers.
    std::ranges::for_each(Landmarks::Dams, add, SouthEnd);
    std::ranges::for_each(Landmarks::Campuses, add, Approach);
    add(Tandem);
    return places;
}

} // namespace Zolvan::CityMap
