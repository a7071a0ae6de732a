/*
 * Names the stages a chunk passes through and gives each its text for logs and status lines.
 */
#pragma once

#include <cstdint>
#include <string_view>

namespace Zolvan {

enum class WorldChunkState : uint8_t { Unloaded, Loading, Loaded, Unloading, Failed };

constexpr std::string_view ToString(WorldChunkState state)
{
    // In enumerator order, since the value is the index: Loaded is 2.
    constexpr std::string_view Names[] = {"Unloaded", "Loading", "Loaded", "Unloading", "Failed"};
    return Names[size_t(state)];
}

} // namespace Zolvan
