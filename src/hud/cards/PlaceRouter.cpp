/*
 * Picks the nearest venue or football court by straight-line distance and shows its entrance on
 * the map. One world object serves as the target for both kinds, so a new choice moves the earlier
 * one.
 */
#include "hud/cards/PlaceRouter.h"

#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/sport/NetworkSportCourt.h"

namespace Zolvan {

const CityVenue* PlaceRouter::NearestVenue(VenueKind kind) const
{
    const Vec3 here = PlayerObject().Position();
    const CityVenue* nearest = nullptr;
    // A strict comparison keeps the venue listed first when two are equally far.
    for (const CityVenue& venue : Own<NetworkLifestyle>()->catalog->venues)
        if (venue.kind == kind &&
            (!nearest || Distance(venue.entrance, here) < Distance(nearest->entrance, here)))
            nearest = &venue;
    return nearest;
}

void PlaceRouter::TrackVenue(VenueKind kind)
{
    if (const CityVenue* nearest = NearestVenue(kind))
        Track(nearest->entrance, nearest->title);
}

void PlaceRouter::TrackFootball()
{
    if (const auto court = NetworkSportCourt::NearestFootball(PlayerObject().Position()))
        Track(court->Entrance(), court->title);
}

void PlaceRouter::Track(Vec3 point, std::string title)
{
    // Made on first use, then reused with a new position and title.
    if (!target)
        target = CreateWorldObject("VenueNavigation");
    target->SetPosition(point);
    ShowOnMap(*target, std::move(title));
}

} // namespace Zolvan
