#pragma once

#include "engine/render/Renderer.h"

namespace Zolvan {

/// No slot is empty, and the graphics device can draw each.
inline bool MaterialsSupported(const Renderer& renderer)
{
    return std::ranges::all_of(renderer.materials, [](const std::shared_ptr<Material>& material) {
        return material && material->GetShader().Supported();
    });
}

} // namespace Zolvan
