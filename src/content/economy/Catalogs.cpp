/*
 * Supplies the fixed data of the city's economy: items, venues, banks and the zoo. Each accessor
 * fills its catalog on the first call, inside a function-local static, and returns a pointer to
 * const data that callers share. Items join a medkit and a parcel with one entry for each weapon
 * of the combat catalog, while venues get an interior derived from their street entrance.
 */
#include "content/economy/Catalogs.h"

#include "content/economy/ItemIcons.h"
#include "game/conflict/combat/WeaponCatalog.h"
#include "game/economy/courier/NetworkCourierJob.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

/// Far below the street, where no water, weather or passer-by reaches.
constexpr float InteriorDepth = -300;

ItemCatalog MakeItems()
{
    constexpr uint16_t Medkit = 1;
    // Taken from the courier job, so that the item and the job can't disagree about the id.
    constexpr uint16_t Parcel = NetworkCourierJob::ParcelId;
    ItemCatalog catalog{{{Medkit, "medkit", "Аптечка", ItemIcon(Medkit), 5, ItemType::Medical, 40},
                         {Parcel, "parcel", "Посылка", ItemIcon(Parcel), 1, ItemType::Quest, 0}}};
    // Weapons keep their catalog ids as item ids, so these must not clash with the two above. They
    // must also have an icon, because ItemIcon throws for an id outside its table.
    for (const WeaponSpec& weapon : WeaponCatalog::All) {
        catalog.items.push_back({weapon.Id, fmt::format("weapon{}", weapon.Id),
                                 std::string(weapon.Name), ItemIcon(weapon.Id), 1, ItemType::Weapon,
                                 0});
    }
    return catalog;
}

CityVenue Venue(VenueKind kind, std::string title, Vec3 entrance)
{
    // The depth replaces the entrance's height instead of being added to it: an entrance at {506,
    // -14, -594} gives an interior at {506, -300, -594}. Interiors are thus kept apart by x and z
    // alone, and two venues need entrances far enough from each other.
    CityVenue venue{std::move(title), kind, entrance, entrance.WithY(InteriorDepth)};
    if (venue.IsMall()) {
        // Malls replace the default offsets, with the counter 12 higher than the exit. Other kinds
        // keep what CityVenue starts with.
        venue.exitOffset = {0, 0.12, -30};
        venue.counterOffset = {0, 12.12, 20};
    }
    return venue;
}

} // namespace

const std::shared_ptr<const ItemCatalog>& Items()
{
    static const auto catalog = std::make_shared<const ItemCatalog>(MakeItems());
    return catalog;
}

const std::shared_ptr<const CityVenueCatalog>& CityVenues()
{
    using enum VenueKind;
    static const auto catalog = std::make_shared<const CityVenueCatalog>(CityVenueCatalog{{
        Venue(Club, "Клуб «Полночь»", {70, 0, -330}),
        Venue(Food, "Столовая «Очаг»", {-16, 0, -388}),
        Venue(Gym, "Спортзал «Разряд»", {-80, 0, -290}),
        Venue(Gallery, "Галерея «Окно»", {506, -14, -594}),
        Venue(Food, "Кафе «Чайный двор»", {656.6, -14, -846.6}),
        Venue(Mall, "ТЦ Кольцо", {1128, -14, -1250}),
        Venue(Mall, "Тандем", {-130, -14, 2608}),
        Venue(Mall, "ТЦ «Роща»", {3050, -14, 2610}),
        Venue(Mall, "ZevudMall", {2605, -13.9, -3290}),
        Venue(Gym, "Спортзал «Волнорез»", {480, -14, 440}),
    }});
    return catalog;
}

const std::shared_ptr<const CityLivingCatalog>& CityLivingPlaces()
{
    static const auto catalog = std::make_shared<const CityLivingCatalog>(
        CityLivingCatalog{.banks = {{"Банк · Южный квартал", {-62, 0, -172}},
                                    {"Банк · Профсоюзная", {605.5, -14, -671.2}},
                                    {"Банк · Площадь встреч", {1010, -14, -1215}},
                                    {"Банк · Набережная", {330, -14, 440}},
                                    {"Банк · Чаша", {120, -14, 1700}}},
                          .zooEntrance = {2050, -14, -3970},
                          .care = {{"Слоны", {1970, -14, -4040}},
                                   {"Жирафы", {2050, -14, -4040}},
                                   {"Тигры", {2130, -14, -4040}}}});
    return catalog;
}

} // namespace Zolvan
