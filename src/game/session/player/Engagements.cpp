/*
 * Answers whether a player is busy with any of a given set of activities. It keeps no state of its
 * own: `Engaged` asks `Holds` about each entry, and `Holds` questions the component that owns the
 * activity at that moment. The answer is therefore as fresh as those components, and can change as
 * soon as they do.
 */
#include "game/session/player/Engagements.h"

#include "engine/scene/SceneObject.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/taxi/NetworkTaxiJob.h"
#include "game/session/player/AccountDebugFlight.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"

#include <algorithm>
#include <functional>

namespace Zolvan {
namespace {

/// A player object without the component is not taken up with what it stands for.
template <class T, class Test>
bool Has(const SceneObject& player, Test test)
{
    const Ref<T> component = player.Get<T>();
    // `std::invoke` takes a member function as well as a lambda, so a plain yes-or-no getter can
    // be passed by its address.
    return component && std::invoke(test, *component);
}

// The switch has no default, so that a compiler can warn when a new `Engagement` is left without a
// case.
bool Holds(const SceneObject& player, Engagement engagement)
{
    switch (engagement) {
    case Engagement::Unconscious:
        return !Has<NetworkHealth>(player, &NetworkHealth::IsAlive);
    case Engagement::Transport:
        return Has<NetworkPlayer>(player, &NetworkPlayer::InTransport);
    case Engagement::Detained:
        return Has<NetworkCityRole>(player, &NetworkCityRole::Detained);
    case Engagement::RoleAction:
        return Has<NetworkCityRole>(player, &NetworkCityRole::Busy);
    case Engagement::Loot:
        return Has<NetworkCityRole>(player, &NetworkCityRole::CarryingLoot);
    case Engagement::Wanted:
        // Being wanted is a countdown, so it ends by itself when the seconds reach 0.
        return Has<NetworkCityRole>(player, [](auto& role) { return role.WantedSeconds() > 0; });
    case Engagement::CourierOrder:
        return Has<NetworkCourierJob>(player, &NetworkCourierJob::Active);
    case Engagement::TaxiOrder:
        return Has<NetworkTaxiJob>(player, &NetworkTaxiJob::Active);
    case Engagement::CoffeeBatch:
        // Lasts as long as any cargo is left, whatever else the business is doing.
        return Has<NetworkBusiness>(player, [](auto& shop) { return shop.State().cargo > 0; });
    case Engagement::WorkContract:
        return Has<NetworkBusiness>(player, &NetworkBusiness::ContractActive);
    case Engagement::TakingContract:
        return Has<NetworkBusiness>(player, &NetworkBusiness::TakingContract);
    case Engagement::Home:
        return Has<NetworkHousing>(player, &NetworkHousing::Inside);
    case Engagement::Venue:
        // `Inside` gives a number here, with 0 for being in no venue.
        return Has<NetworkLifestyle>(player, [](auto& life) { return life.Inside() != 0; });
    case Engagement::Training:
        return Has<NetworkProgression>(player, &NetworkProgression::Training);
    case Engagement::Swimming:
        // Swimming is asked of the player object as a whole and not of one component.
        return PlayerSwimming::InWater(player);
    case Engagement::DebugFlight:
        return Has<AccountDebugFlight>(player, &AccountDebugFlight::Active);
    }
    // Reached only by a value outside the enum.
    return false;
}

} // namespace

// Stops at the first engagement that holds, so the order does not alter the result. An empty list
// gives false.
bool Engaged(const SceneObject& player, std::initializer_list<Engagement> engagements)
{
    return std::ranges::any_of(engagements, [&](Engagement each) { return Holds(player, each); });
}

} // namespace Zolvan
