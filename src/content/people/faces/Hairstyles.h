#pragma once

#include "engine/render/MeshData.h"

namespace Zolvan {

/// In the order of the face looks: three for men, then three for women.
enum class Hairstyle : uint8_t { Quiff, Curls, Crop, Long, Bob, Ponytail };

/// In the frame of "HeadRig".
MeshData SculptHair(Hairstyle style, int level);

} // namespace Zolvan
