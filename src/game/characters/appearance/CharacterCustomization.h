#pragma once

/// The choices of the character creator, and what they mean for a body.
namespace Zolvan::CharacterCustomization {

/// Version 0 profiles predate customization and have every choice at 0.
constexpr int Version = 1;

constexpr int Heights = 3;
constexpr int Builds = 3;
constexpr int Skins = 6;
constexpr int HairStyles = 4; ///< The first is no hair.
constexpr int HairColors = 5;
constexpr int Outfits = 3;

constexpr bool Valid(int version, int height, int build, int skin, int hair, int hairColor,
                     int outfit)
{
    const auto offered = [version](int choice, int count) {
        return choice >= 0 && choice < (version == Version ? count : 1);
    };
    return (version == 0 || version == Version) && offered(height, Heights) &&
           offered(build, Builds) && offered(skin, Skins) && offered(hair, HairStyles) &&
           offered(hairColor, HairColors) && offered(outfit, Outfits);
}

/// The body's scale for an average, a short and a tall character.
constexpr float Height(int height)
{
    return height == 1 ? 0.89f : height == 2 ? 1.08f : 1;
}

/// The body's scale for an average, a slim and a heavy character.
constexpr float Width(int build)
{
    return build == 1 ? 0.84f : build == 2 ? 1.22f : 1;
}

/// The garment look of the everyday, the strolling and the sports outfit.
constexpr int Outfit(int starterOutfit)
{
    return starterOutfit == 1 ? 3 : starterOutfit == 2 ? 4 : 0;
}

} // namespace Zolvan::CharacterCustomization
