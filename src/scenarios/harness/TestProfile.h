#pragma once

#include "game/session/player/CharacterProfile.h"

namespace Zolvan {

/// A valid character of that name, with the starting stats that most tests use.
inline CharacterProfile TestProfile(std::string name, int customizationVersion = 0)
{
    return {.name = std::move(name),
            .endurance = 2,
            .strength = 2,
            .communication = 1,
            .reputation = 1,
            .customizationVersion = customizationVersion};
}

} // namespace Zolvan
