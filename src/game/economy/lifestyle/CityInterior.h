#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Marks the root of an interior, which the weather leaves alone.
class CityInterior final : public Component {};

} // namespace Zolvan
