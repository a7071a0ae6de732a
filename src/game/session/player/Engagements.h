#pragma once

#include <cstdint>
#include <initializer_list>

namespace Zolvan {

class SceneObject;

/// What a player can be taken up with. Each activity lists those that keep it from starting.
enum class Engagement : uint8_t {
    Unconscious,
    Transport, ///< A vehicle's seat, a bus or the metro.
    Detained,
    RoleAction,
    Loot,
    Wanted,
    CourierOrder,
    TaxiOrder,
    CoffeeBatch,
    WorkContract,
    TakingContract, ///< The exchange has yet to grant it. Only the server sees this.
    Home,
    Venue,
    Training,
    Swimming,
    DebugFlight,
};

/// Whether any of them holds for the player object, as far as this peer can see.
bool Engaged(const SceneObject& player, std::initializer_list<Engagement> engagements);

} // namespace Zolvan
