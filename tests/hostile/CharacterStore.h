#pragma once

#include "game/economy/work/WorkBoard.h"
#include "support/game/StandInBackend.h"

namespace Zolvan::Hostile {

/// The account service for one attack. A character's id is also its ticket, and a save that could
/// not be loaded again is a fault.
class CharacterStore {
public:
    CharacterStore();

    /// Returns the id it is given.
    std::string Add(CharacterSnapshot character);

private:
    std::optional<StandInBackend::Reply> Answer(const StandInBackend::Request& request);
    void Act(const Json& request);

    StandInBackend backend;
    std::map<std::string, CharacterSnapshot> characters;
    /// Shared by all characters, and credulous: it grants whatever the game server asks.
    WorkBoard board;
};

} // namespace Zolvan::Hostile
