#include "engine/render/Shader.h"

#include "engine/render/Graphics.h"

namespace Zolvan {
namespace {

constexpr Shader BuiltIn[] = {
    {Shaders::Standard, "surface.frag", "", true},
    {Shaders::SeasonSurface, "surface.frag", "SEASON", true},
    {Shaders::ComicSurface, "surface.frag", "COMIC", true},
    {Shaders::StreetDecal, "surface.frag", "DECAL", true, true},
    {Shaders::VehicleComic, "surface.frag", "PAINT", true},
    {Shaders::CitizenSkin, "surface.frag", "SKIN", true},
    {Shaders::CitizenFabric, "surface.frag", "FABRIC", true},
    {Shaders::Water, "water.frag", "", true},
    {Shaders::WorldSky, "sky.frag", ""},
    {Shaders::WorldSign, "unlit.frag", "TEXT", false, true},
    {Shaders::TextOverlay, "unlit.frag", "TEXT", false, true},
    {Shaders::Unlit, "unlit.frag", ""},
    {Shaders::Effects, "unlit.frag", "EFFECTS", false, true},
    {Shaders::ComicOutline, "outline.frag", ""},
};

} // namespace

const Shader* Shader::Find(std::string_view name)
{
    for (const Shader& shader : BuiltIn) {
        if (shader.name == name)
            return &shader;
    }
    return nullptr;
}

bool Shader::Supported() const
{
    return Graphics::Compiles(*this);
}

} // namespace Zolvan
