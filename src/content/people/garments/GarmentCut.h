#pragma once

#include <cstdint>

namespace Zolvan {

/// The shape of one outfit on one gender. Heights are metres above the ground at rest.
struct GarmentCut {
    enum class Collar : uint8_t { Crew, Scoop, Stand, Shirt, Roll, Hood, Scarf };
    enum class Front : uint8_t { Plain, Open, Zip, Lapels, DoubleButtons, Pouch, Pockets, Bands };
    enum class Legwear : uint8_t { Straight, Slim, Joggers, Shorts, Bare, Tights };
    enum class Shoes : uint8_t { Sneakers, Formal, Boots };

    bool female = false;
    float hem = 0.9f;    ///< Of the top, which is a coat or a dress when this is below the hips.
    float ease = 0.01f;  ///< How far the top stands off the body.
    float fitted = 0.5f; ///< 1 follows the waist, 0 hangs straight past it.
    float flare = 0.05f; ///< Of what hangs below the hips: metres outward for each metre down.
    float cuff = 0.89f;  ///< Where the sleeves end.
    Collar collar = Collar::Crew;
    Front front = Front::Plain;
    Legwear legwear = Legwear::Straight;
    float skirtHem = 0; ///< Of a skirt of the trousers' cloth; 0 for none.
    Shoes shoes = Shoes::Sneakers;
    bool belt = false;
    bool stripes = false; ///< Down the sleeves and the legs.
};

} // namespace Zolvan
