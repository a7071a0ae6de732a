#pragma once

#include "engine/core/Vec3.h"

#include <iterator>
#include <string_view>

namespace Zolvan {

/// A small generator that gives the same numbers for a seed on every machine. Not for secrets.
class Random {
public:
    explicit constexpr Random(uint64_t seed) : state(seed) {}
    explicit constexpr Random(std::string_view name) : state(Hash(name)) {}

    /// The main thread's generator, seeded anew at every start.
    static Random& Shared();

    static constexpr uint64_t Hash(std::string_view text)
    {
        uint64_t hash = 0xcbf29ce484222325;
        for (const char letter : text)
            hash = (hash ^ uint8_t(letter)) * 0x100000001b3;
        return hash;
    }

    constexpr uint64_t Next()
    {
        uint64_t bits = state += 0x9e3779b97f4a7c15;
        bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9;
        bits = (bits ^ bits >> 27) * 0x94d049bb133111eb;
        return bits ^ bits >> 31;
    }

    /// In 0..1, never 1.
    constexpr float Value() { return float(Next() >> 40) / (1 << 24); }
    constexpr float Range(float low, float high) { return low + (high - low) * Value(); }

    /// In low..end-1; `low` when that range is empty.
    constexpr int Int(int low, int end)
    {
        return end > low ? low + int(Next() % uint64_t(end - low)) : low;
    }
    constexpr bool Chance(float probability) { return Value() < probability; }

    constexpr const auto& Pick(const auto& items) { return items[Next() % std::size(items)]; }

    Vec3 InUnitSphere();

private:
    uint64_t state;
};

} // namespace Zolvan
