#pragma once

#include <span>
#include <string_view>

namespace Zolvan {

/// The shaders built into the program. Colours are sRGB; every surface multiplies "_Color", the
/// vertex colour and "_MainTex".
///
/// All lit shaders take:
/// - "_Mode": 0 opaque, 1 cut out at half alpha, 2 or 3 blended, 4 additive;
/// - "_TwoSided": 1 draws back faces too; "_Blossom": 1 draws nothing in winter;
/// - "_Glossiness" and "_Metallic", 0..1: highlights and reflected sky;
/// - "_EmissionColor": always glows; "_NightGlow": glows at night (lamps, shop signs);
/// - "_NightTint": multiplies the colour as night falls;
/// - "_Floodlight": how strongly warm light is thrown up at the surface at night (landmarks);
/// - "_Windows": 1 makes the alpha of "_MainTex" a mask of glass, which mirrors the sky by day; at
///   night each whole cell of uv is one room, lit or dark;
/// - "_Tiling": repeats of "_MainTex" for one unit of uv, 1 when absent;
/// - "_DepthBias": 1 or more wins over a surface in the same plane;
/// - keyword "ZOLVAN_WORLD_UV": uv is the world position in metres, seen along the nearest axis;
/// - keyword "ZOLVAN_MASONRY": brick courses.
namespace Shaders {

inline constexpr std::string_view Standard = "Standard";
/// Takes snow and rain. "_Vegetation" or "_Ground" puts the season's colour of leaves or of grass
/// in the place of "_Color".
inline constexpr std::string_view SeasonSurface = "Zolvan/SeasonSurface";
/// Light in soft bands.
inline constexpr std::string_view ComicSurface = "Zolvan/ComicSurface";
/// Lit, blended and drawn over the ground it lies on.
inline constexpr std::string_view StreetDecal = "Zolvan/StreetDecal";
/// Clear-coated paint.
inline constexpr std::string_view VehicleComic = "Zolvan/VehicleComic";
inline constexpr std::string_view CitizenSkin = "Zolvan/CitizenSkin";
/// Takes a normal map in "_BumpMap".
inline constexpr std::string_view CitizenFabric = "Zolvan/CitizenFabric";
/// Rippling water that mirrors the sky; "_Color" is the colour of its depths. Needs no uv.
inline constexpr std::string_view Water = "Zolvan/Water";

/// "_Top", "_Horizon", "_SunDir", "_Night", "_Cloud".
inline constexpr std::string_view WorldSky = "Zolvan/WorldSky";
/// Distance-field text in the world, hidden by what stands before it.
inline constexpr std::string_view WorldSign = "Zolvan/WorldSign";
/// Distance-field text with no depth test.
inline constexpr std::string_view TextOverlay = "Zolvan/TextOverlay";
/// Flat colour; takes "_Mode", "_TwoSided", "_NightGlow" and "_NightTint".
inline constexpr std::string_view Unlit = "Zolvan/Unlit";
/// Blended and soft-edged, for particles and lines; "_Mode" 4 makes it additive.
inline constexpr std::string_view Effects = "Zolvan/Effects";
/// Ink lines over the whole picture; see `Camera::postEffect`.
inline constexpr std::string_view ComicOutline = "ComicOutline";

} // namespace Shaders

/// One of the built-in shaders. They live as long as the program.
struct Shader {
    std::string_view name;
    /// In shaders/.
    std::string_view vertexFile;
    std::string_view fragmentFile;
    /// A macro that selects its variant of those files, or empty.
    std::string_view variant = {};
    bool lit = false;
    bool blended = false;

    static std::span<const Shader> All();
    /// Null when no shader has that name.
    static const Shader* Find(std::string_view name);

    /// Whether the graphics device compiles it; false without a device.
    bool Supported() const;
};

} // namespace Zolvan
