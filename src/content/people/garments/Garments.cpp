/*
 * Builds the catalog of outfits from a table that holds a cut and four colours for a man and a
 * woman each. The first pass adds one look per outfit, with meshes sewn by Tailor at each level of
 * detail and a list of fabrics. The second pass appends a copy of each look with its main cloth in
 * the other colour. Looks also name what replaces them in the cold and in the warm by position in
 * the catalog, so the order of the table and of the two passes matters.
 */
#include "content/people/garments/Garments.h"

#include "content/people/Cloths.h"
#include "content/people/faces/Complexions.h"
#include "content/people/garments/Tailor.h"
#include "engine/render/Mesh.h"
#include "game/characters/appearance/GarmentCatalog.h"

namespace Zolvan {
namespace {

using Collar = GarmentCut::Collar;
using Front = GarmentCut::Front;
using Legwear = GarmentCut::Legwear;
using Shoes = GarmentCut::Shoes;

// One outfit as made for one gender. The colour variant swaps only `cloth` for `otherCloth`; trim
// and trousers stay as they are.
struct Version {
    GarmentCut cut;
    uint32_t cloth;
    uint32_t otherCloth; ///< Of the colour variant.
    uint32_t trim;
    uint32_t trousers;
};

struct Outfit {
    const char* title;
    Version man;
    Version woman;
};

// Fields left out keep the defaults of GarmentCut: the first man's cut has straight legs, sneakers
// and sleeves that end at 0.89. `female` is left out everywhere, since Meshes sets it. New outfits
// belong at the end, because positions before that are referred to by Suit and Coat.
constexpr Outfit Outfits[] = {
    {"Повседневный",
     {{.hem = 0.92f, .ease = 0.013f, .collar = Collar::Stand, .front = Front::Open},
      0x3f7d8c,
      0xb5713a,
      0xf2efe6,
      0x39506f},
     {{.hem = 1.0f,
       .ease = 0.009f,
       .fitted = 0.75f,
       .collar = Collar::Stand,
       .front = Front::Open,
       .legwear = Legwear::Slim},
      0xd9785f,
      0x6f93c4,
      0xfaf4ea,
      0x415d85}},
    {"Худи",
     {{.hem = 0.88f,
       .ease = 0.018f,
       .fitted = 0.1f,
       .collar = Collar::Hood,
       .front = Front::Pouch,
       .legwear = Legwear::Joggers},
      0xe0a63a,
      0x5b7f57,
      0xf5f2ea,
      0x42464f},
     {{.hem = 0.92f,
       .ease = 0.014f,
       .fitted = 0.4f,
       .collar = Collar::Hood,
       .front = Front::Pouch,
       .legwear = Legwear::Slim},
      0xa992d1,
      0xf0b7b0,
      0xffffff,
      0x33353f}},
    {"Деловой",
     {{.hem = 0.84f,
       .ease = 0.009f,
       .fitted = 0.7f,
       .collar = Collar::Shirt,
       .front = Front::Lapels,
       .shoes = Shoes::Formal},
      0x35456b,
      0x77726e,
      0xf6f7fa,
      0x2f3a55},
     {{.hem = 0.92f,
       .ease = 0.006f,
       .fitted = 0.95f,
       .collar = Collar::Shirt,
       .front = Front::Lapels,
       .legwear = Legwear::Bare,
       .skirtHem = 0.58f,
       .shoes = Shoes::Formal},
      0x3c5a78,
      0xe6d9c2,
      0xfbf8f4,
      0x343b4d}},
    {"Прогулочный",
     {{.hem = 0.66f,
       .ease = 0.014f,
       .fitted = 0.4f,
       .flare = 0.07f,
       .collar = Collar::Scarf,
       .front = Front::DoubleButtons,
       .shoes = Shoes::Formal},
      0xb48b5c,
      0x515c68,
      0xa63d40,
      0x45423f},
     {{.hem = 0.62f,
       .ease = 0.008f,
       .fitted = 0.95f,
       .flare = 0.15f,
       .collar = Collar::Scarf,
       .front = Front::DoubleButtons,
       .legwear = Legwear::Slim,
       .shoes = Shoes::Boots,
       .belt = true},
      0xd2ab7a,
      0xb8444a,
      0x3f8a86,
      0x3a3540}},
    {"Спортивный",
     {{.hem = 0.91f,
       .collar = Collar::Stand,
       .front = Front::Zip,
       .legwear = Legwear::Joggers,
       .stripes = true},
      0x2f6fd0,
      0xcf4138,
      0xffffff,
      0x232c45},
     {{.hem = 0.98f,
       .ease = 0.004f,
       .fitted = 1,
       .collar = Collar::Stand,
       .front = Front::Zip,
       .legwear = Legwear::Slim,
       .stripes = true},
      0x2db3a3,
      0xe85a8c,
      0xffffff,
      0x2a2d3d}},
    {"Рабочая куртка",
     {{.hem = 0.87f,
       .ease = 0.012f,
       .fitted = 0.7f,
       .collar = Collar::Shirt,
       .front = Front::Pockets,
       .shoes = Shoes::Boots,
       .belt = true},
      0x6d7a4e,
      0x8c6a4f,
      0xd9d6cc,
      0x363b44},
     {{.hem = 0.89f,
       .ease = 0.008f,
       .fitted = 0.95f,
       .collar = Collar::Shirt,
       .front = Front::Pockets,
       .legwear = Legwear::Slim,
       .shoes = Shoes::Boots,
       .belt = true},
      0x7f8c5c,
      0x5f7d99,
      0xe8e4da,
      0x363b44}},
    {"Летний",
     {{.hem = 0.9f,
       .ease = 0.006f,
       .cuff = 1.24f,
       .front = Front::Bands,
       .legwear = Legwear::Shorts},
      0xf1eee4,
      0xee8a5e,
      0x35608f,
      0xb9a27a},
     {{.hem = 0.6f,
       .ease = 0.002f,
       .fitted = 1,
       .flare = 0.22f,
       .cuff = 1.3f,
       .collar = Collar::Scoop,
       .legwear = Legwear::Bare,
       .belt = true},
      0xf2c84b,
      0x7cc0dc,
      0xffffff,
      0xe8e0d0}},
    {"Свитер",
     {{.hem = 0.9f,
       .ease = 0.013f,
       .fitted = 0.3f,
       .collar = Collar::Roll,
       .front = Front::Bands,
       .shoes = Shoes::Formal},
      0x3f6f55,
      0x8e3f46,
      0xe9dfc6,
      0x6b5a48},
     {{.hem = 0.97f,
       .ease = 0.009f,
       .fitted = 0.7f,
       .collar = Collar::Roll,
       .legwear = Legwear::Tights,
       .skirtHem = 0.44f,
       .shoes = Shoes::Boots},
      0xefe4d0,
      0x8fb596,
      0xffffff,
      0x9a4f3d}},
};

// Positions in Outfits, and so in the first half of the catalog. They must follow their entries if
// the table is reordered.
constexpr int Suit = 2;
constexpr int Coat = 3;

/// The outfit itself where it covers arms and legs, and otherwise the coat.
int InTheCold(int outfit, const GarmentCut& cut)
{
    // Sleeves that end above 1 m count as bare arms, so the default cuff of 0.89 passes and the
    // summer cuffs of 1.24 and 1.3 don't. Tights count as covered legs. The business outfit thus
    // stays as it is for the man, while the woman's, with bare legs, gives way to the coat.
    const bool bare =
        cut.cuff > 1 || cut.legwear == Legwear::Shorts || cut.legwear == Legwear::Bare;
    return bare ? Coat : outfit;
}

/// What the coat hides.
int InTheWarm(int outfit)
{
    return outfit == Coat ? Suit : outfit;
}

FigureDetail::Meshes Meshes(int outfit, GarmentCut cut, bool female)
{
    // `cut` is a copy, so the table stays untouched, and each recipe below takes a copy of its own
    // together with the level.
    cut.female = female;
    FigureDetail::Meshes meshes;
    for (int level = 0; level < std::ssize(meshes); ++level) {
        // The outfit's number keeps the names apart, as in "Illustrated_Woman3_LOD1". Colour
        // variants add no names, because they reuse these meshes.
        meshes[level] = Mesh::FromRecipe(
            fmt::format("Illustrated_{}{}_LOD{}", female ? "Woman" : "Man", outfit, level),
            [=] { return Tailor::Sew(cut, level); });
    }
    return meshes;
}

// The order is that of the garment's material slots: BuildGarmentCatalog later replaces the entry
// at GarmentSlot::Cloth. The skin is the palette's first tone for every outfit.
MaterialList Fabrics(const Version& version, const std::shared_ptr<Material>& details)
{
    return {Cloths::Fabric("GarmentCloth", Color::Hex(version.cloth)),
            Cloths::Fabric("GarmentTrim", Color::Hex(version.trim)), details,
            Complexions::Skins().front(),
            Cloths::Fabric("GarmentTrousers", Color::Hex(version.trousers))};
}

} // namespace

std::shared_ptr<GarmentCatalog> BuildGarmentCatalog()
{
    // One material serves all outfits, so a change to it shows on each of them.
    const auto details = Material::Create("GarmentDetails");
    details->SetFloat("_Glossiness", 0.25f);

    auto catalog = std::make_shared<GarmentCatalog>();
    catalog->fullBody = true;
    for (const Outfit& outfit : Outfits) {
        // Taken before the look is added, so it equals the outfit's position in the table, as
        // InTheCold and InTheWarm expect.
        const int index = std::ssize(catalog->looks);
        catalog->looks.push_back(
            {outfit.title,
             Meshes(index, outfit.man.cut, false),
             Meshes(index, outfit.woman.cut, true),
             Fabrics(outfit.man, details),
             Fabrics(outfit.woman, details),
             {InTheCold(index, outfit.man.cut), InTheCold(index, outfit.woman.cut)},
             InTheWarm(index)});
    }
    // Runs only after all the plain looks are in, which puts the variant of look n at n + 8.
    for (size_t index = 0; index < std::size(Outfits); ++index) {
        // A copy rather than a reference: the catalog grows at the end of this pass, and the plain
        // look must keep its own cloth.
        GarmentLook variant = catalog->looks[index];
        variant.title += " · другой цвет";
        variant.materials[GarmentSlot::Cloth] =
            Cloths::Fabric("GarmentCloth", Color::Hex(Outfits[index].man.otherCloth));
        variant.femaleMaterials[GarmentSlot::Cloth] =
            Cloths::Fabric("GarmentCloth", Color::Hex(Outfits[index].woman.otherCloth));
        // Moves the replacements to the second half as well, so a variant changes into another
        // variant. Summer look 6 points to coat 3 in the cold; its variant 14 points to 11, the
        // coat in its other colour.
        for (int* look : {&variant.inTheCold[0], &variant.inTheCold[1], &variant.inTheWarm})
            *look += std::size(Outfits);
        catalog->looks.push_back(std::move(variant));
    }
    return catalog;
}

} // namespace Zolvan
