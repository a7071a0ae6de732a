#pragma once

#include <boost/describe.hpp>

#include <cstdint>
#include <string>

namespace Zolvan {

/// What a player chooses, once, when creating a character.
struct CharacterProfile {
    std::string name;
    int32_t gender = 0;     ///< 0 male, 1 female.
    int32_t appearance = 0; ///< Face style, 0 to 2.

    // The starting stats: 0 to 3 each, six points in all.
    int32_t endurance = 0;
    int32_t strength = 0;
    int32_t communication = 0;
    int32_t reputation = 0;

    /// 0 on a character stored before bodies could be chosen; the fields below are then all 0.
    int32_t customizationVersion = 0;
    int32_t height = 0;        ///< 0 medium, 1 short, 2 tall.
    int32_t build = 0;         ///< 0 medium, 1 slim, 2 heavy.
    int32_t skin = 0;          ///< 0 to 5.
    int32_t hair = 0;          ///< 0 none, 1 to 3 a style.
    int32_t hairColor = 0;     ///< 0 to 4.
    int32_t starterOutfit = 0; ///< 0 to 2.

    bool operator==(const CharacterProfile&) const = default;
};
BOOST_DESCRIBE_STRUCT(CharacterProfile, (),
                      (name, gender, appearance, endurance, strength, communication, reputation,
                       customizationVersion, height, build, skin, hair, hairColor, starterOutfit))

} // namespace Zolvan
