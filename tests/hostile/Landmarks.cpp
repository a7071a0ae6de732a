#include "hostile/Landmarks.h"

#include "engine/net/NetworkManager.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/economy/taxi/TaxiRoutes.h"
#include "game/population/transit/MetroLine.h"
#include "game/session/progression/NetworkProgression.h"

#include <set>

namespace Zolvan::Hostile {
namespace {

constexpr std::array FixedPlaces{CivicLocations::LegalDesk,
                                 CivicLocations::Recruit,
                                 CivicLocations::Supply,
                                 BusinessEconomy::Shop,
                                 BusinessEconomy::Warehouse,
                                 NetworkHousing::Entrance,
                                 TaxiRoutes::Stops.front(),
                                 NetworkProgression::CyberClinic,
                                 NetworkProgression::EventRaceRoute.front()};

/// One of each name: the fortieth sedan teaches nothing that the first did not.
void AddNetworkedThings(std::vector<Vec3>& places)
{
    std::set<std::string> names;
    for (const Ref<NetworkObject>& object : NetworkManager::Active()->Objects()) {
        if (names.insert(object->Name()).second)
            places.push_back(object->Object().PointToWorld({-1.5f, 0, 0}));
    }
}

void AddVenues(std::vector<Vec3>& places, const CityVenueCatalog& catalog)
{
    std::set<VenueKind> kinds;
    for (const CityVenue& venue : catalog.venues) {
        if (!kinds.insert(venue.kind).second)
            continue;
        places.insert(places.end(), {venue.entrance, venue.Counter(), venue.Exit()});
        if (venue.kind == VenueKind::Gym) {
            places.push_back(NetworkProgression::BoxingSpot(venue));
            places.push_back(NetworkProgression::ShootingSpot(venue));
        }
    }
}

} // namespace

std::vector<Vec3> FindLandmarks(const SceneObject& player)
{
    std::vector<Vec3> places(FixedPlaces.begin(), FixedPlaces.end());
    AddVenues(places, *player.Require<NetworkLifestyle>().catalog);

    const CityLivingCatalog& living = *player.Require<NetworkCityLiving>().catalog;
    places.insert(places.end(),
                  {living.banks.at(0).point, living.zooEntrance, living.care.at(0).point});
    const MetroStation& station = MetroLine::Active()->stations.at(0);
    places.insert(places.end(),
                  {station.entrance, station.ExitPortal(), station.PlatformPoint(2, 0)});

    AddNetworkedThings(places);
    return places;
}

} // namespace Zolvan::Hostile
