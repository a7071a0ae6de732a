#pragma once

#include "content/kit/MeshBuilder.h"
#include "content/kit/Tints.h"
#include "engine/render/Material.h"

namespace Zolvan {

/// The material slots of every vehicle mesh. The two paints take their colour from the material,
/// so that one mesh serves several liveries; the rest take it from the tint.
enum class Finish : uint8_t { Paint, Accent, Trim, Chrome, Glass };

namespace VehicleTints {
constexpr Color Plastic = Rgb(0x26292e);
constexpr Color Rubber = Rgb(0x1c1d20);
constexpr Color Shadow = Rgb(0x101114);
constexpr Color Steel = Rgb(0xc9ced4);
constexpr Color DarkSteel = Rgb(0x555b63);
constexpr Color Amber = Rgb(0xf29a1f);
} // namespace VehicleTints

inline MeshBuilder& Use(MeshBuilder& mesh, Finish finish, Color tint = Grey(1))
{
    return mesh.Slot(size_t(finish)).Tint(tint);
}

/// The colours of one vehicle.
struct Livery {
    Color paint = Grey(1);
    Color accent = Grey(1);
    float gloss = 0.8f;

    /// One for each `Finish`; equal colours give the same materials.
    MaterialList Materials() const;
};

/// Lamp glass, which glows as its renderer's "_EmissionColor" says.
std::shared_ptr<Material> HeadlampGlass();
std::shared_ptr<Material> TailLampGlass();
std::shared_ptr<Material> BeaconGlass();

} // namespace Zolvan
