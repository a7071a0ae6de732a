/*
 * Builds the shared materials once and hands out the same objects from then on. A constant table
 * describes one material per surface; MakePalette turns its rows into materials and then adjusts
 * single ones, and Of picks from the result by the surface's number. The lists for leaves, grounds
 * and windows hold pointers into that same palette, so a change made through them shows wherever
 * the material is used. Function-local statics let several threads ask first at the same time,
 * while Named guards its growing map with a mutex.
 */
#include "content/kit/Materials.h"

#include "content/kit/SurfacePictures.h"
#include "engine/core/Color.h"
#include "engine/render/Texture.h"

#include <array>
#include <map>
#include <mutex>

namespace Zolvan::Materials {
namespace {

// One row of the palette. Without a picture the material gets no texture, and its period is not
// read.
struct Recipe {
    const char* name;
    Bitmap (*picture)() = nullptr;
    /// The span of uv, mostly metres, over which the picture repeats.
    float period = 1;
    const char* keyword = nullptr;
    float glossiness = 0;
    float floodlight = 0;
};

constexpr const char* WorldUv = "ZOLVAN_WORLD_UV";
constexpr const char* Masonry = "ZOLVAN_MASONRY";

// The rows must stand in the order of Surface, because the palette is indexed by the enum's value;
// a misplaced row gives its look to another surface. Too many rows do not compile, but too few
// leave entries at the end with a null name.
constexpr std::array<Recipe, SurfaceCount> Recipes{{
    {"Matte"},
    {.name = "Glossy", .glossiness = 0.7f},
    {.name = "Metal", .glossiness = 0.6f},
    {"Glowing"},
    {"Daylit"},
    {"Lantern"},
    {.name = "Glass", .glossiness = 0.9f},
    {"Plaster", SurfacePictures::Plaster, 8, WorldUv},
    {"Brick", SurfacePictures::Plaster, 8, Masonry},
    {"Stone", SurfacePictures::Ashlar, 4},
    {"Timber", SurfacePictures::Planks, 2},
    {"Tiles", SurfacePictures::Tiles, 4, nullptr, 0.35f},
    {"Roof", SurfacePictures::Seams, 4, nullptr, 0.15f},
    {"Paving", SurfacePictures::Paving, 5},
    {"Asphalt", SurfacePictures::Asphalt, 16, WorldUv},
    {"Lawn", SurfacePictures::Grass, 25, WorldUv},
    {"Foliage", SurfacePictures::Leaves, 4, WorldUv},
    {"Evergreen", SurfacePictures::Leaves, 2, WorldUv},
    {"Blossom"},
    {"Window", SurfacePictures::Window},
    {"Glazing", SurfacePictures::Glazing},
    {"PanelWall", SurfacePictures::PanelWall},
    {"FloodlitStone", SurfacePictures::Limestone, 6, WorldUv, 0, 0.8f},
    {"FloodlitBrick", SurfacePictures::Plaster, 8, Masonry, 0, 0.9f},
    {"FloodlitGlaze", nullptr, 1, nullptr, 0.6f, 0.7f},
}};

// Used both to set "_Windows" and to answer Windows(), so the two cannot drift apart.
constexpr std::array WindowSurfaces{Surface::Window, Surface::Glazing, Surface::PanelWall};

std::shared_ptr<Material> Make(const Recipe& recipe)
{
    auto material = Material::Create(recipe.name);
    material->SetFloat("_Glossiness", recipe.glossiness);
    material->SetFloat("_Floodlight", recipe.floodlight);
    if (recipe.keyword)
        material->SetKeyword(recipe.keyword);
    if (recipe.picture) {
        material->SetMainTexture(Texture::FromRecipe(recipe.name, recipe.picture));
        // Repeats per unit of uv: a period of 4 gives 0.25, and Lawn's 25 gives 0.04.
        material->SetFloat("_Tiling", 1 / recipe.period);
    }
    return material;
}

MaterialList MakePalette()
{
    MaterialList palette;
    for (const Recipe& recipe : Recipes)
        palette.push_back(Make(recipe));

    // Returns a copy of the pointer, not of the material, so the settings below reach the
    // palette's own objects.
    const auto of = [&](Surface surface) { return palette[static_cast<size_t>(surface)]; };
    of(Surface::Metal)->SetFloat("_Metallic", 0.6f);
    of(Surface::Glowing)->SetShader(*Shader::Find(Shaders::Unlit));
    of(Surface::Daylit)->SetShader(*Shader::Find(Shaders::Unlit));
    of(Surface::Daylit)->SetColor("_NightTint", Color::Hex(0x1c2748));
    of(Surface::Lantern)->SetColor("_NightGlow", Color::Hex(0xffd9a0));
    of(Surface::Glass)->SetFloat("_Mode", 3);
    of(Surface::Glass)->SetMainColor({1, 1, 1, 0.3f});
    of(Surface::Blossom)->SetFloat("_Blossom", 1);
    of(Surface::Lawn)->SetMainColor(Color::Hex(0x6b9147));
    of(Surface::Foliage)->SetMainColor(Color::Hex(0x55883a));
    for (const Surface surface : WindowSurfaces)
        of(surface)->SetFloat("_Windows", 1);
    return palette;
}

} // namespace

const MaterialList& Palette()
{
    static const MaterialList palette = MakePalette();
    return palette;
}

const std::shared_ptr<Material>& Of(Surface surface)
{
    return Palette()[static_cast<size_t>(surface)];
}

// Only the name is the key. A later call with another colour or glossiness still gets the material
// as it was first made.
std::shared_ptr<Material> Named(const std::string& name, Color color, float glossiness)
{
    static std::mutex mutex;
    static std::map<std::string, std::shared_ptr<Material>> made;

    const std::scoped_lock lock(mutex);
    // A new name inserts an empty pointer, and the reference lets the block below fill that entry
    // in place. The lock is held until the returned copy exists.
    std::shared_ptr<Material>& material = made[name];
    if (!material) {
        material = Material::Create(name, Shaders::Standard, color);
        material->SetFloat("_Glossiness", glossiness);
    }
    return material;
}

const std::shared_ptr<Material>& Water()
{
    static const auto material = Material::Create("Water", Shaders::Water, Color::Hex(0x2a6178));
    return material;
}

const std::shared_ptr<Material>& Sign()
{
    static const auto material = Material::Create("Sign", Shaders::WorldSign);
    return material;
}

const std::shared_ptr<Material>& Decal()
{
    static const auto material = Material::Create("StreetDecal", Shaders::StreetDecal);
    return material;
}

MaterialList Leaves()
{
    // Evergreen uses the same picture as Foliage but is not in this list, so it does not count as
    // leaves.
    return {Of(Surface::Foliage)};
}

MaterialList Grounds()
{
    return {Of(Surface::Lawn)};
}

MaterialList Windows()
{
    MaterialList windows;
    for (const Surface surface : WindowSurfaces)
        windows.push_back(Of(surface));
    return windows;
}

} // namespace Zolvan::Materials
