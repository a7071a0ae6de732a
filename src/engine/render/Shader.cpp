/*
 * Holds the table of built-in shaders and searches it by name. The table is a compile-time
 * constant, so spans and pointers into it stay valid, and two searches for one name give the same
 * address.
 */
#include "engine/render/Shader.h"

#include "engine/render/Graphics.h"

namespace Zolvan {
namespace {

// A row that stops early takes the defaults of `Shader`: WorldSky is neither lit nor blended.
// WorldSign has to spell out false for lit in order to reach the last field, blended.
constexpr Shader BuiltIn[] = {
    {Shaders::Standard, "mesh.vert", "surface.frag", "", true},
    {Shaders::SeasonSurface, "mesh.vert", "surface.frag", "SEASON", true},
    {Shaders::ComicSurface, "mesh.vert", "surface.frag", "COMIC", true},
    {Shaders::StreetDecal, "mesh.vert", "surface.frag", "DECAL", true, true},
    {Shaders::VehicleComic, "mesh.vert", "surface.frag", "PAINT", true},
    {Shaders::CitizenSkin, "mesh.vert", "surface.frag", "SKIN", true},
    {Shaders::CitizenFabric, "mesh.vert", "surface.frag", "FABRIC", true},
    {Shaders::Water, "mesh.vert", "water.frag", "", true},
    {Shaders::WorldSky, "screen.vert", "sky.frag"},
    {Shaders::WorldSign, "mesh.vert", "unlit.frag", "TEXT", false, true},
    {Shaders::TextOverlay, "mesh.vert", "unlit.frag", "TEXT", false, true},
    {Shaders::Unlit, "mesh.vert", "unlit.frag"},
    {Shaders::Effects, "mesh.vert", "unlit.frag", "EFFECTS", false, true},
    {Shaders::ComicOutline, "screen.vert", "outline.frag"},
};

} // namespace

std::span<const Shader> Shader::All()
{
    return BuiltIn;
}

const Shader* Shader::Find(std::string_view name)
{
    // Names are compared in full and with regard to case.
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
