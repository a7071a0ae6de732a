#pragma once

#include "engine/core/Bounds.h"
#include "engine/core/Vec3.h"

#include <cmath>
#include <cstdint>
#include <string>

namespace Zolvan {

enum class VenueKind : uint8_t { Club, Food, Gym, Gallery, Mall };

/// A place with a street door and an interior that is reached by a teleport.
struct CityVenue {
    static constexpr Vec3 StandardExit{0, 0.12, -6};
    static constexpr Vec3 StandardCounter{0, 0.12, 4};

    std::string title;
    VenueKind kind = VenueKind::Club;
    Vec3 entrance;
    Vec3 interior;
    /// From `interior`. Only a mall has offsets of its own.
    Vec3 exitOffset = StandardExit;
    Vec3 counterOffset = StandardCounter;

    bool IsMall() const { return kind == VenueKind::Mall; }
    Vec3 Exit() const { return interior + (IsMall() ? exitOffset : StandardExit); }
    Vec3 Counter() const { return interior + (IsMall() ? counterOffset : StandardCounter); }

    bool Contains(Vec3 point) const
    {
        constexpr Bounds MallRoom = Bounds::Around({0, 9, 0}, {82, 24, 66});
        constexpr float RoomHeight = 5;
        const Vec3 offset = point - interior;
        return IsMall() ? MallRoom.Contains(offset) : std::abs(offset.y) < RoomHeight;
    }
};

} // namespace Zolvan
