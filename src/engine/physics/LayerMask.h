#pragma once

#include <cstdint>

namespace Zolvan {

/// One bit for each of the 32 layers.
using LayerMask = uint32_t;

constexpr int LayerCount = 32;
constexpr LayerMask AllLayers = ~LayerMask{0};

constexpr LayerMask LayerBit(int layer)
{
    return LayerMask{1} << layer;
}

} // namespace Zolvan
