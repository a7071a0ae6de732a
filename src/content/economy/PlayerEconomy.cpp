/*
 * Gives a player's scene object its economy components and hands them the catalogues and templates
 * they work from. The inventory comes first, because the courier job is then given that inventory
 * and the health it refers to. The templates for the taxi passenger and the homes are shared
 * between players, while the components belong to the one root.
 */
#include "content/economy/PlayerEconomy.h"

#include "content/economy/Catalogs.h"
#include "content/economy/interiors/Apartments.h"
#include "content/people/Citizens.h"
#include "engine/scene/ObjectTemplate.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/economy/taxi/NetworkTaxiJob.h"
#include "game/session/interaction/PlayerInteractor.h"

namespace Zolvan {

void AddEconomyToPlayer(SceneObject& root)
{
    // Static, so the first player's call makes these templates and later calls hand out the same
    // ones.
    static const auto passenger =
        std::make_shared<ObjectTemplate>("TaxiPassenger", [](SceneObject& figure) {
            BuildCitizen(figure, {.number = 11, .attire = {true}});
        });
    static const auto studio = ApartmentTemplate(1);
    static const std::vector upgrades{ApartmentTemplate(2), ApartmentTemplate(3)};

    NetworkInventory& inventory = root.Add<NetworkInventory>();
    inventory.catalog = Items();
    // Looked up once here and passed on below, so the courier job and the backpack refer to the
    // same health.
    inventory.health = root.Require<NetworkHealth>();

    NetworkCourierJob& courier = root.Add<NetworkCourierJob>();
    courier.inventory = inventory;
    courier.health = inventory.health;
    courier.interactor = root.Require<PlayerInteractor>();

    NetworkHousing& housing = root.Add<NetworkHousing>();
    housing.interiorPrefab = studio;
    housing.upgradedInteriors = upgrades;

    root.Add<NetworkTaxiJob>().passengerPrefab = passenger;
    root.Add<NetworkLifestyle>().catalog = CityVenues();
    root.Add<NetworkCityLiving>().catalog = CityLivingPlaces();
    root.Add<NetworkBusiness>();
}

} // namespace Zolvan
