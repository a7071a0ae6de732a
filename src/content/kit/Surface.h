#pragma once

#include <cstddef>
#include <cstdint>

namespace Zolvan {

/// What a face is made of: a slot of `Materials::Palette`. The colour comes from the face's tint.
enum class Surface : uint8_t {
    Matte,
    Glossy,
    Metal,
    /// Unlit, so as bright by night as by day: screens, lamps indoors.
    Glowing,
    /// Unlit, and dark at night: the outdoors in a window, seen from within.
    Daylit,
    /// Shines warmly at night.
    Lantern,
    /// See-through.
    Glass,
    Plaster,
    Brick,
    /// Large dressed blocks.
    Stone,
    Timber,
    Tiles,
    /// Sheet metal with standing seams.
    Roof,
    Paving,
    Asphalt,
    /// Lawn and foliage take the season's colour, so their tints stay near white.
    Lawn,
    Foliage,
    Evergreen,
    /// Flowers, which are gone in winter.
    Blossom,
    /// A framed window for each whole cell of uv, which is lit or dark at night.
    Window,
    /// A sheet of plate glass for each cell.
    Glazing,
    /// A wall panel with its window for each cell.
    PanelWall,
    /// Landmarks, lit from below at night.
    FloodlitStone,
    FloodlitBrick,
    FloodlitGlaze,
};

constexpr size_t SurfaceCount = static_cast<size_t>(Surface::FloodlitGlaze) + 1;

} // namespace Zolvan
