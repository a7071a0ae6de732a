#pragma once

#include "game/session/persistence/CharacterSnapshot.h"

namespace Zolvan::Hostile {

/// What an attacker starts with, as bits. With none it is a created character that owns nothing.
enum Means : uint8_t {
    Rich = 1,
    BrimfulWallet = 2,
    Armed = 4,
    Propertied = 8,
    Implanted = 16,
    Injured = 32,
    Wanted = 64,
    Uncreated = 128,
};

CharacterSnapshot CharacterWith(uint8_t means);

} // namespace Zolvan::Hostile
