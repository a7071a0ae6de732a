/*
 * Builds two lists of materials, one for skin and one for hair, and hands out references to them.
 * Each list is made on the first call and kept for the rest of the run, so later calls share the
 * same materials. Callers pick by position, so reordering the tones recolours whoever uses them.
 */
#include "content/people/faces/Complexions.h"

#include "content/kit/Noise.h"
#include "engine/render/Texture.h"

namespace Zolvan::Complexions {

const MaterialList& Skins()
{
    static const MaterialList skins = [] {
        const auto pores = Texture::FromRecipe("SkinTone", [] {
            return Bitmap::Painted(32, 32, [](float u, float v) {
                // Red stays at 1 while green and blue drop together: noise of 1 gives (1, 0.988,
                // 0.988).
                const float flush = 0.012f * Noise::Fractal({u, v}, 4, 2);
                return Color{1, 1 - flush, 1 - flush};
            });
        });
        MaterialList tones;
        for (const uint32_t tone : {0xf7d9c4, 0xf0c5a4, 0xe0ad88, 0xc68f68, 0x9c6846, 0x6f4832}) {
            tones.push_back(Material::Create(fmt::format("Skin{}", tones.size()),
                                             Shaders::CitizenSkin, Color::Hex(tone)));
            tones.back()->SetMainTexture(pores);
        }
        return tones;
    }();
    return skins;
}

const MaterialList& HairColors()
{
    static const MaterialList colors = [] {
        MaterialList shades;
        for (const uint32_t shade : {0x2b2528, 0x6b3d26, 0x94704a, 0xe0bd78, 0xb4b2b0}) {
            shades.push_back(Material::Create(fmt::format("Hair{}", shades.size()),
                                              Shaders::Standard, Color::Hex(shade)));
            shades.back()->SetFloat("_Glossiness", 0.2f);
            shades.back()->SetFloat("_TwoSided", 1);
        }
        return shades;
    }();
    return colors;
}

} // namespace Zolvan::Complexions
