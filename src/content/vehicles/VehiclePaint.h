#pragma once

#include "content/kit/MeshBuilder.h"
#include "engine/core/Color.h"
#include "engine/render/Material.h"

namespace Zolvan {

/// The material slots of every vehicle mesh. The two paints take their colour from the material,
/// so that one mesh serves several liveries; the rest take it from the tint.
enum class Finish : uint8_t { Paint, Accent, Trim, Chrome, Glass };

namespace VehicleTints {
constexpr Color Plastic = Color::Hex(0x26292e);
constexpr Color Rubber = Color::Hex(0x1c1d20);
constexpr Color Shadow = Color::Hex(0x101114);
constexpr Color Steel = Color::Hex(0xc9ced4);
constexpr Color DarkSteel = Color::Hex(0x555b63);
constexpr Color Amber = Color::Hex(0xf29a1f);
} // namespace VehicleTints

inline MeshBuilder& Use(MeshBuilder& mesh, Finish finish, Color tint = Color::Grey(1))
{
    return mesh.Slot(size_t(finish)).Tint(tint);
}

/// The colours of one vehicle.
struct Livery {
    Color paint = Color::Grey(1);
    Color accent = Color::Grey(1);
    float gloss = 0.8f;

    /// One for each `Finish`; equal colours give the same materials.
    MaterialList Materials() const;
};

/// Lamp glass, which glows as its renderer's "_EmissionColor" says.
std::shared_ptr<Material> HeadlampGlass();
std::shared_ptr<Material> TailLampGlass();
std::shared_ptr<Material> BeaconGlass();

} // namespace Zolvan
