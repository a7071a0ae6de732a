/*
 * Collects the positions a script can be sent to and works out where the moving doors are.
 * FindLandmarks joins fixed points of the game rules with points from the player template's
 * catalogues, the first metro station and the networked objects. Scripts store a landmark as an
 * index into that list, so its order is part of what a saved input means. Doors are kept apart
 * because they move: DoorPosition evaluates the bus or train afresh on each call. The network
 * manager, the metro line and, for bus doors, the bus traffic must be active beforehand.
 */
#include "hostile/Landmarks.h"

#include "content/session/SessionContent.h"
#include "engine/net/NetworkManager.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/economy/taxi/TaxiRoutes.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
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

/// One of each model of vehicle: the fortieth sedan teaches nothing that the first did not.
void AddNetworkedThings(std::vector<Vec3>& places)
{
    std::set<std::string> models;
    for (const Ref<NetworkObject>& object : NetworkManager::Active()->Objects()) {
        // An object without a template name has no model to compare, so it is kept, and the short
        // circuit keeps the empty name out of the set.
        if (object->templateName.empty() || models.insert(object->templateName).second)
            places.push_back(object->Object().PointToWorld({-1.5f, 0, 0}));
    }
}

void AddVenues(std::vector<Vec3>& places)
{
    // A gym adds five points and a venue of another kind three.
    for (const int index : OneVenueOfEachKind()) {
        const CityVenue& venue = Venues()[index];
        places.insert(places.end(), {venue.entrance, venue.Counter(), venue.Exit()});
        if (venue.kind == VenueKind::Gym) {
            places.push_back(NetworkProgression::BoxingSpot(venue));
            places.push_back(NetworkProgression::ShootingSpot(venue));
        }
    }
}

template <class T>
const auto& CatalogOf()
{
    // Reads the prototype of the player template, so the catalogues are at hand before a player
    // exists. The result is a reference and not a copy.
    return *Resources::Require<ObjectTemplate>(PlayerTemplateName)
                ->Prototype()
                .Require<T>()
                .catalog;
}

} // namespace

const std::vector<CityVenue>& Venues()
{
    return CatalogOf<NetworkLifestyle>().venues;
}

std::vector<int> OneVenueOfEachKind()
{
    std::set<VenueKind> kinds;
    std::vector<int> indices;
    for (int index = 0; index < std::ssize(Venues()); ++index) {
        // The insertion succeeds only for the first venue of a kind, so kinds Gym, Mall, Gym would
        // give indices 0 and 1.
        if (kinds.insert(Venues()[index].kind).second)
            indices.push_back(index);
    }
    return indices;
}

Vec3 DoorPosition(int door)
{
    // The header repeats the fleet size as a literal, and a mismatch would shift the numbers of
    // the train doors.
    static_assert(BusDoors == CityBusTraffic::FleetSize);
    if (door < BusDoors) {
        const BusPose bus = CityBusTraffic::Active()->Evaluate(CityBusTraffic::SharedTime(), door);
        // The boarding offset is in the bus's own frame, so it turns with the bus before it is
        // added.
        return bus.position + bus.rotation * CityBusVisual::BoardingOffset.Flat();
    }
    // Door 9 is train 0 and door 10 is train 1.
    const int train = door - BusDoors;
    return MetroLine::DoorPoint(MetroLine::Active()->Evaluate(MetroLine::SharedTime(), train),
                                train);
}

std::vector<Vec3> FindLandmarks()
{
    std::vector<Vec3> places(FixedPlaces.begin(), FixedPlaces.end());
    // Within arm's reach of another, for two players to meet.
    places.push_back(CivicLocations::Recruit + Vec3::Forward);
    places.insert(places.end(), {WorkRoutes::Pickup(WorkRoutes::Courier),
                                 WorkRoutes::Pickup(WorkRoutes::Technician)});
    AddVenues(places);

    const CityLivingCatalog& living = CatalogOf<NetworkCityLiving>();
    places.insert(places.end(),
                  {living.banks.at(0).point, living.zooEntrance, living.care.at(0).point});
    const MetroStation& station = MetroLine::Active()->stations.at(0);
    places.insert(places.end(),
                  {station.entrance, station.ExitPortal(), station.PlatformPoint(2, 0)});

    // These go last, so that the number of objects in the world does not shift the indices of the
    // places above.
    AddNetworkedThings(places);
    return places;
}

} // namespace Zolvan::Hostile
