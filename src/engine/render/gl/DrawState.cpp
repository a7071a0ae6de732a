/*
 * Flattens a material's named floats, colours, textures and keywords into one plain record. Of
 * keeps that record on the material and fills it again once the material's revision has moved on,
 * so repeated calls cost a comparison. Read assigns every field, so nothing from an earlier shader
 * or mode lingers.
 */
#include "engine/render/gl/DrawState.h"

#include "engine/render/gl/Programs.h"

namespace Zolvan {
namespace {

/// The values of "_Mode".
enum Mode { Cutout = 1, Faded = 2, Additive = 4 };

constexpr float DefaultGlossiness = 0.15f;

} // namespace

const DrawState& DrawState::Of(const Material& material)
{
    if (!material.resolved)
        material.resolved = std::make_shared<DrawState>();
    DrawState& state = *material.resolved;
    // A new state has revision 0, which could match the material's own, so the null shader is what
    // marks it as never read.
    if (!state.shader || state.revision != material.Revision())
        state.Read(material);
    return state;
}

void DrawState::Read(const Material& material)
{
    const int mode = int(material.GetFloat("_Mode"));
    revision = material.Revision();
    shader = &material.GetShader();
    decal = shader->name == Shaders::StreetDecal;
    depthTest = shader->name != Shaders::TextOverlay;
    blossom = material.GetFloat("_Blossom") > 0;
    twoSided = material.GetFloat("_TwoSided") > 0;
    depthBias = material.GetFloat("_DepthBias", decal ? 1 : 0);
    // Modes from 2 up blend, and a shader can demand it whatever the mode. Mode 4 is Alpha here
    // until the next statement makes it Additive.
    blend = mode >= Faded || shader->blended ? Blend::Alpha : Blend::Opaque;
    if (mode == Additive)
        blend = Blend::Additive;

    color = material.MainColor();
    emission = material.GetColor("_EmissionColor");
    nightGlow = material.GetColor("_NightGlow");
    nightTint = material.GetColor("_NightTint", {1, 1, 1, 1});
    finishInputs = {material.GetFloat("_Glossiness", DefaultGlossiness),
                    material.GetFloat("_Metallic"), material.GetFloat("_Floodlight"),
                    material.GetFloat("_Tiling", 1)};
    seasonInputs = {material.GetFloat("_Vegetation"), material.GetFloat("_Ground"),
                    material.GetFloat("_DetailScale", 1), material.GetFloat("_DetailStrength")};

    const bool detailed = material.HasKeyword("ZOLVAN_WORLD_DETAIL");
    mainTexture = material.MainTexture();
    // One slot serves both maps: with the detail keyword set, a bump map is ignored.
    secondTexture = material.GetTexture(detailed ? "_DetailTex" : "_BumpMap");

    features = mode == Cutout ? Feature::Cutout : 0;
    if (secondTexture)
        features |= detailed ? Feature::Detail : Feature::Bump;
    if (material.HasKeyword("ZOLVAN_WORLD_UV"))
        features |= Feature::WorldUv;
    if (material.HasKeyword("ZOLVAN_MASONRY"))
        features |= Feature::Masonry;
    if (material.GetFloat("_Windows") > 0)
        features |= Feature::Windows;
    if (seasonInputs.x + seasonInputs.y > 0)
        features |= Feature::Plant;
}

} // namespace Zolvan
