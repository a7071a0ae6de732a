#pragma once

#include "content/city/site/Site.h"

namespace Zolvan {

class Random;

enum class HouseStyle : uint8_t { Classic, Brick, Nouveau, Merchant, Mansard, Loft };
constexpr int HouseStyleCount = 6;

const char* NameOf(HouseStyle style);

/// A house of the old town. Its origin is the middle of its front, which faces +z.
struct House {
    float width = 18;
    float depth = 12;
    int storeys = 3;
    HouseStyle style = HouseStyle::Classic;
    Color wall;
    Color roof;
    /// Shop windows, awnings and a board for a name on the ground floor.
    bool shop = false;
    int seed = 0;
    /// Its sides and back are seen, and so are as ornate as its front.
    bool detached = true;
    bool floodlit = false;
    /// Where along its front it is entered. Its door is then in that bay, and solid.
    std::optional<float> entrance;

    /// Storeys and colours that suit the style.
    static House Pick(HouseStyle style, float width, Random& random);

    float EavesHeight() const;
    void Draw(MeshBuilder& mesh, Detail detail) const;

    /// Draws it as scenery and makes it solid.
    void Build(Site& site, const Spot& spot) const;
    void MakeSolid(Site& site, const Spot& spot, std::string collider) const;
    void MakeDoorSolid(Site& site, const Spot& spot) const;
    /// Writes on the board over its shop.
    void Name(Site& site, const Spot& spot, const std::string& text) const;
};

} // namespace Zolvan
