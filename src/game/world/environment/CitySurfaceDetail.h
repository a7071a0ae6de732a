#pragma once

#include "engine/render/Material.h"

namespace Zolvan::CitySurfaceDetail {

/// Gives `target` the detail texture that the surface catalog lists for `source`, if any.
void Apply(const std::shared_ptr<Material>& source, Material& target);

} // namespace Zolvan::CitySurfaceDetail
