#pragma once

#include "engine/render/Material.h"
#include "game/characters/appearance/FigureDetail.h"

#include <string>

namespace Zolvan {

/// The material slots of a garment mesh.
namespace GarmentSlot {
constexpr size_t Cloth = 0;
constexpr size_t Trim = 1;
constexpr size_t Details = 2;
constexpr size_t Skin = 3;
constexpr size_t Trousers = 4;
constexpr size_t Count = 5;
} // namespace GarmentSlot

struct GarmentLook {
    std::string title;
    FigureDetail::Meshes male;
    FigureDetail::Meshes female;
    MaterialList materials;
    MaterialList femaleMaterials; ///< Women wear `materials` when this is empty.
    /// The look that a man and a woman wear out in the cold instead of this one.
    std::array<int, 2> inTheCold{};
    /// The same anywhere else.
    int inTheWarm = 0;
};

struct GarmentCatalog {
    static constexpr const char* Path = "CharacterBodies";
    static constexpr const char* FallbackPath = "CharacterGarments";
    /// The look that takes another cloth: uniforms and the burgundy jacket.
    static constexpr int UniformLook = 5;

    std::vector<GarmentLook> looks;
    /// The garments cover the legs too, and are bound to 15 bones rather than 8.
    bool fullBody = false;
};

} // namespace Zolvan
