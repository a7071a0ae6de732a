#pragma once

#include "engine/core/Vec2.h"

#include <cstdint>

/// Stateless, repeatable randomness: the same arguments give the same value on every machine.
namespace Zolvan::Noise {

uint32_t Hash(int x, int y = 0, int seed = 0);

/// In 0..1, unrelated between neighbouring arguments.
float White(int x, int y = 0, int seed = 0);

/// Smooth noise in 0..1 with `cells` bumps across the unit square, which it tiles.
float Smooth(Vec2 uv, int cells, int seed = 0);

/// `octaves` layers of Smooth, each twice as fine and half as strong as the last. In 0..1.
float Fractal(Vec2 uv, int cells, int octaves, int seed = 0);

} // namespace Zolvan::Noise
