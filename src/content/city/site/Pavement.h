#pragma once

#include "content/city/site/Footprint.h"
#include "content/kit/Surface.h"
#include "engine/core/Color.h"

namespace Zolvan {

/// A covering of the ground.
struct Pavement {
    Surface surface;
    Color tint;
    /// Metres above the land at which it is drawn. Where two overlap, the higher one shows.
    float lift;
    LandUse use = LandUse::Paved;

    constexpr Pavement Tinted(Color other) const { return {surface, other, lift, use}; }
    constexpr Pavement At(float height) const { return {surface, tint, height, use}; }
    constexpr Pavement Lifted(float by) const { return {surface, tint, lift + by, use}; }
};

/// Paved ground is solid exactly at the land's level. Lawns lie this much lower, seen and solid.
constexpr float LawnDepth = 0.04f;

namespace Pavements {

constexpr Pavement Sand{Surface::Asphalt, Color::Hex(0xd9c49a), -0.024f};
constexpr Pavement Footway{Surface::Paving, Color::Hex(0xc9c3b8), -0.014f};
constexpr Pavement Roadside{Footway.surface, Footway.tint, Footway.lift, LandUse::Footway};
constexpr Pavement Square{Surface::Paving, Color::Hex(0xdccfb9), -0.007f};
constexpr Pavement Clinker{Surface::Paving, Color::Hex(0xb98670), 0};
constexpr Pavement Kerb{Surface::Stone, Color::Hex(0xe2e0da), 0.005f};
constexpr Pavement Asphalt{Surface::Asphalt, Color::Hex(0x65686e), 0.013f, LandUse::Road};
constexpr Pavement CycleLane{Surface::Asphalt, Color::Hex(0xa8614f), 0.019f, LandUse::Road};

} // namespace Pavements
} // namespace Zolvan
