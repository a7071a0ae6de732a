/*
 * Filters the contract ids and sorts them by one number per id, lower first; nothing is kept
 * between calls, so the caller passes in the player's position and abilities.
 */
#include "hud/panels/work/ContractFinder.h"

#include "game/economy/work/CityContracts.h"
#include "game/economy/work/WorkRoutes.h"

#include <algorithm>

namespace Zolvan::ContractFinder {

float Distance(Vec3 a, Vec3 b)
{
    return FlatDistance(a, b);
}

float Approach(int id, Vec3 origin)
{
    return FlatDistance(origin, WorkRoutes::Pickup(id));
}

float Trip(int id, Vec3 origin)
{
    return Approach(id, origin) + FlatDistance(WorkRoutes::Pickup(id), WorkRoutes::Destination(id));
}

// Cargo asks for `driving` and Raid for `bandit`; other kinds suit everyone.
bool Suitable(int id, bool driving, bool bandit)
{
    const int kind = WorkRoutes::Kind(id);
    return (kind != WorkRoutes::Cargo || driving) && (kind != WorkRoutes::Raid || bandit);
}

std::vector<int> Select(Vec3 origin, int kind, ContractSort sort, bool suitableOnly, bool driving,
                        bool bandit)
{
    std::vector<int> ids;
    for (int id = 0; id < CityContracts::Count; ++id) {
        const bool wanted = kind < 0 || WorkRoutes::Kind(id) == kind;
        if (wanted && (!suitableOnly || Suitable(id, driving, bandit)))
            ids.push_back(id);
    }

    const auto rank = [&](int id) {
        // Negated because the sort ascends: wages of 300 and 500 rank as -300 and -500, so 500
        // comes first.
        if (sort == ContractSort::HighestPay)
            return -static_cast<float>(WorkRoutes::Wage(id));
        return sort == ContractSort::Shortest ? Trip(id, origin) : Approach(id, origin);
    };
    // Stability keeps equal ranks in the ascending id order of the loop above.
    std::ranges::stable_sort(ids, {}, rank);
    return ids;
}

} // namespace Zolvan::ContractFinder
