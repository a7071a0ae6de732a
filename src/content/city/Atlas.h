#pragma once

#include <memory>

namespace Zolvan {

struct CityMapAtlas;

/// The map's places and pictures. The pictures are painted from the city's own footprints, when
/// they are first shown.
std::shared_ptr<CityMapAtlas> MakeAtlas();

} // namespace Zolvan
