#pragma once

#include <cstdint>

/// The layers that objects, colliders and cameras are sorted by.
namespace Zolvan::Layers {

constexpr int Default = 0;
constexpr int IgnoreRaycast = 2;
constexpr int UI = 5;
constexpr int Player = 8;
constexpr int Environment = 9;
constexpr int Interactable = 10;
constexpr int Vehicle = 11;
constexpr int CitizenBody = 12;
constexpr int Portrait = 31;

/// `Layers::Mask(Layers::Environment, Layers::Vehicle)`.
template <class... Numbers>
constexpr uint32_t Mask(Numbers... layers)
{
    return ((uint32_t{1} << layers) | ...);
}

} // namespace Zolvan::Layers
