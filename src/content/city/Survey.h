#pragma once

#include "content/city/site/Footprint.h"

#include <vector>

namespace Zolvan {

/// The ground that the named places, the map scene and the clearings claim, all over the city. It
/// is taken from their own builders, so it cannot disagree with them. Any thread may ask.
const std::vector<Footprint>& Survey();

} // namespace Zolvan
