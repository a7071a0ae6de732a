#pragma once

#include "engine/render/Material.h"

namespace Zolvan {

/// Which of the city's materials get which detail texture. Materials match by identity.
struct CitySurfaceCatalog {
    static constexpr std::string_view Path = "UrbanSurfaces";

    MaterialList ceramicMaterials;
    MaterialList pavingMaterials;
    /// Light greys that tile, laid on by world position.
    std::shared_ptr<Texture> ceramic;
    std::shared_ptr<Texture> paving;
};

} // namespace Zolvan
