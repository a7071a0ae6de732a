/*
 * Makes the woven jacket materials. Fabric creates a new material on each call but gives all of
 * them the same two generated textures, so they differ in name and colour only. The named jackets
 * are function statics over Fabric, created on first use; callers get a reference to the one
 * shared object and can compare it by identity.
 */
#include "content/people/Cloths.h"

#include "content/kit/Noise.h"
#include "engine/render/Texture.h"

namespace Zolvan::Cloths {
namespace {

constexpr int WeaveSize = 64;
// Must be whole, so that the ribs meet where the picture repeats.
constexpr float Threads = 8;
// With 8 ribs to a repeat this makes 112 ribs to the metre along either axis.
constexpr float RepeatsPerMetre = 14;

/// A twill: ribs that run on the diagonal.
float Rib(float u, float v)
{
    return std::sin(Math::Tau * Threads * (u + v));
}

Bitmap WeaveColors()
{
    return Bitmap::Painted(WeaveSize, WeaveSize, [](float u, float v) {
        return Color::Grey(0.94f + 0.02f * Rib(u, v) + 0.05f * Noise::Fractal({u, v}, 8, 2));
    });
}

Bitmap WeaveNormals()
{
    return Bitmap::Painted(WeaveSize, WeaveSize, [](float u, float v) {
        // A quarter of a rib ahead, the sine becomes a cosine, so the tilt is strongest where the
        // brightness changes fastest. It stays between 0.45 and 0.55 around the neutral 0.5, equal
        // on both axes because the ribs are diagonal.
        const float tilt = 0.5f + 0.05f * Rib(u + 0.25f / Threads, v);
        return Color{tilt, tilt, 1};
    });
}

} // namespace

const std::shared_ptr<Material>& Uniform(Service service)
{
    // The order must match the enumerators of Service, which serve as the index.
    static const MaterialList uniforms{Fabric("RescueRed", Color::Hex(0xd0452f)),
                                       Fabric("ServiceBlue", Color::Hex(0x2e4a86)),
                                       Fabric("ServiceWhite", Color::Hex(0xeef3f4))};
    return uniforms.at(static_cast<size_t>(service));
}

const std::shared_ptr<Material>& BaseJacket()
{
    static const auto jacket = Fabric("JacketBase", Color::Hex(0x3f7d8c));
    return jacket;
}

const std::shared_ptr<Material>& BurgundyJacket()
{
    static const auto jacket = Fabric("JacketBurgundy", Color::Hex(0x86283c));
    return jacket;
}

const std::shared_ptr<Material>& StreetJacket()
{
    static const auto jacket = Fabric("StreetJacket", Color::Hex(0x2d2f36));
    return jacket;
}

std::shared_ptr<Material> Fabric(std::string name, Color color)
{
    static const auto weave = Texture::FromRecipe("ClothWeave", WeaveColors);
    static const auto normals = Texture::FromRecipe("ClothWeaveNormals", WeaveNormals);
    auto fabric = Material::Create(std::move(name), Shaders::CitizenFabric, color);
    fabric->SetMainTexture(weave);
    fabric->SetTexture("_BumpMap", normals);
    fabric->SetFloat("_Tiling", RepeatsPerMetre);
    return fabric;
}

} // namespace Zolvan::Cloths
