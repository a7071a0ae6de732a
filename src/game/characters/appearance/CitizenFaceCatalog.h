#pragma once

#include "engine/render/Material.h"
#include "game/characters/appearance/FigureDetail.h"

#include <algorithm>

namespace Zolvan {

/// Meshes are in the frame of "HeadRig".
struct CitizenFaceLook {
    /// Two slots, skin and brows; blend shapes for eye closure, smile and open mouth.
    FigureDetail::Meshes head;
    FigureDetail::Meshes hair;
    FigureDetail::Meshes eyes;
    std::shared_ptr<Material> skin;
    std::shared_ptr<Material> brows;
    std::shared_ptr<Material> hairMaterial;
    std::shared_ptr<Material> eyeMaterial;
    std::shared_ptr<Material> bodySkin; ///< For garments that are not full-body.
};

struct CitizenFaceCatalog {
    static constexpr const char* Path = "CitizenFaces";
    static constexpr int StyleCount = 3;

    /// Three men, then three women.
    std::vector<CitizenFaceLook> looks;

    static constexpr int Index(int gender, int style)
    {
        return std::clamp(style, 0, StyleCount - 1) + (gender > 0 ? StyleCount : 0);
    }
};

} // namespace Zolvan
