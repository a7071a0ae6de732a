/*
 * Chooses a ride's stops and prices it by straight-line distance.
 */
#include "game/economy/taxi/TaxiRoutes.h"

#include "game/shared/Money.h"

#include <algorithm>

namespace Zolvan::TaxiRoutes {

int NearestStop(Vec3 position)
{
    const auto distance = [&](Vec3 stop) { return DistanceSquared(stop, position); };
    return static_cast<int>(std::ranges::min_element(Stops, {}, distance) - Stops.begin());
}

int NextStop(int from, int paidRides)
{
    // From stop 2, an even count gives 3 % 3 = 0 and an odd one 4 % 3 = 1.
    return (from + paidRides % 2 + 1) % StopCount;
}

int64_t Fare(int from, int to)
{
    // Stops 1 and 2 are 90 m apart: 180 + 200 = 380 rubles.
    const int distanceRubles = Math::CeilToInt(RublesPerMetre * Distance(Stops[from], Stops[to]));
    return (BoardingRubles + distanceRubles) * Money::KopeksPerRuble;
}

} // namespace Zolvan::TaxiRoutes
