/*
 * Turns integer coordinates and a seed into repeatable noise: Hash scrambles bits, White scales
 * them to a float, Smooth blends White between grid points and Fractal sums layers of Smooth.
 */
#include "content/kit/Noise.h"

#include <cmath>

namespace Zolvan::Noise {

uint32_t Hash(int x, int y, int seed)
{
    // Unsigned arithmetic wraps, so negative coordinates and overflow are well defined.
    uint32_t h = static_cast<uint32_t>(x) * 0x8da6b343u + static_cast<uint32_t>(y) * 0xd8163841u +
                 static_cast<uint32_t>(seed) * 0xcb1ab31fu + 0x9e3779b9u;
    h = (h ^ (h >> 16)) * 0x7feb352du;
    h = (h ^ (h >> 15)) * 0x846ca68bu;
    return h ^ (h >> 16);
}

float White(int x, int y, int seed)
{
    // 24 bits fit a float exactly, so the result stays below 1.
    return static_cast<float>(Hash(x, y, seed) >> 8) / static_cast<float>(1 << 24);
}

float Smooth(Vec2 uv, int cells, int seed)
{
    const float x = uv.x * static_cast<float>(cells);
    const float y = uv.y * static_cast<float>(cells);
    const int column = static_cast<int>(std::floor(x));
    const int row = static_cast<int>(std::floor(y));
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    // Also maps negatives into range: with 4 cells, -1 becomes 3 and 4 becomes 0, which makes
    // opposite borders match.
    const auto wrap = [cells](int i) { return (i % cells + cells) % cells; };
    const auto along = [&](int r) {
        return std::lerp(White(wrap(column), wrap(r), seed), White(wrap(column + 1), wrap(r), seed),
                         ease(x - static_cast<float>(column)));
    };
    return std::lerp(along(row), along(row + 1), ease(y - static_cast<float>(row)));
}

float Fractal(Vec2 uv, int cells, int octaves, int seed)
{
    float sum = 0;
    float total = 0;
    float weight = 1;
    for (int octave = 0; octave < octaves; ++octave) {
        // Dividing by the summed weights keeps the range: three octaves weigh 1, 0.5 and 0.25, in
        // total 1.75. `octaves` must be at least 1.
        sum += weight * Smooth(uv, cells << octave, seed + octave);
        total += weight;
        weight /= 2;
    }
    return sum / total;
}

} // namespace Zolvan::Noise
