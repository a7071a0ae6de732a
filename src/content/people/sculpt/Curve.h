#pragma once

#include "engine/core/Math.h"

#include <algorithm>
#include <array>
#include <vector>

namespace Zolvan {

/// A smooth function through keys, each an argument followed by its values. It never overshoots a
/// key, and is flat beyond the first and the last.
template <size_t Values>
class Curve {
public:
    using Key = std::array<float, Values + 1>;

    /// In rising order of their arguments.
    Curve(std::vector<Key> rising) : keys(std::move(rising)) {}
    Curve(std::initializer_list<Key> rising) : keys(rising) {}

    std::array<float, Values> At(float x) const
    {
        size_t from = 0;
        while (from + 2 < keys.size() && x > keys[from + 1][0])
            ++from;
        const Key& a = keys[from];
        const Key& b = keys[from + 1];
        const float t = Math::InverseLerp(a[0], b[0], x);

        std::array<float, Values> result{};
        for (size_t value = 1; value <= Values; ++value) {
            const float bend = (1 - t) * Slope(from, value) - t * Slope(from + 1, value);
            result[value - 1] =
                Math::SmoothStep(a[value], b[value], t) + (b[0] - a[0]) * t * (1 - t) * bend;
        }
        return result;
    }

    float operator()(float x) const { return At(x)[0]; }

private:
    float Slope(size_t key, size_t value) const
    {
        const auto secant = [&](size_t from) {
            return (keys[from + 1][value] - keys[from][value]) /
                   (keys[from + 1][0] - keys[from][0]);
        };
        const float before = secant(key == 0 ? 0 : key - 1);
        const float after = secant(std::min(key, keys.size() - 2));
        return before * after > 0 ? 2 * before * after / (before + after) : 0;
    }

    std::vector<Key> keys;
};

} // namespace Zolvan
