#pragma once

#include <memory>

namespace Zolvan {

struct GarmentCatalog;

/// Eight outfits for each gender, then the same eight in other colours.
std::shared_ptr<GarmentCatalog> BuildGarmentCatalog();

} // namespace Zolvan
