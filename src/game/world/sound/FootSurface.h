/*
 * Names the footstep surfaces, whose values index the soundscape's clips.
 */
#pragma once

#include <cstdint>

namespace Zolvan {

enum class FootSurface : uint8_t { Stone, Asphalt, Grass, Snow };

} // namespace Zolvan
