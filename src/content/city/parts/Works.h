#pragma once

#include "content/city/site/Site.h"

/// Roads, ramps, steps and fences.
namespace Zolvan::Works {

/// A paved way along a path.
void Walkway(Site& site, std::span<const Vec2> path, float width,
             const Pavement& pavement = Pavements::Footway);

/// A carriageway with kerbs, a broken centre line and, unless their width is 0, footways.
void Road(Site& site, std::span<const Vec2> path, float width, float footwayWidth = 0);

/// A broken line on the ground.
void Dashes(Site& site, Vec2 from, Vec2 to);

/// Stripes across a road that runs along the spot's heading.
void Crossing(Site& site, const Spot& spot, float roadWidth);

/// The lines of a row of bays, centred on the spot, which cars leave along its heading.
void ParkingBays(Site& site, const Spot& spot, int bays);

/// A way that has heights of its own, with walls down to `foot`. Parapets are optional.
void Causeway(Site& site, const std::vector<Vec3>& path, float width, float foot,
              const Pavement& pavement, float parapet = 0,
              const std::string& collider = PavedCollider);

/// Steps that climb along the spot's heading, the first riser at the spot.
void Stairs(Site& site, const Spot& spot, float width, float rise, float run, int steps,
            Color tint);

struct FenceStyle {
    const char* collider;
    float height;
    /// Metres between its stone piers, and between its bars.
    float bay;
    float bars;
    Color stone;
    Color iron;
};

constexpr FenceStyle Railing{"RailingCollision",  1.15f, 4, 0.5f, Color::Hex(0xcfc8bd),
                             Color::Hex(0x343b40)};
constexpr FenceStyle Stockade{"FenceCollision",    2.8f, 5, 0.7f, Color::Hex(0xb5b3ad),
                              Color::Hex(0x56635a)};

/// A level fence. Its colliders are thin along their own z.
void Fence(Site& site, Vec3 from, Vec3 to, const FenceStyle& style);

/// A fence round a rectangle of the plain, with a gate in its south side.
void Enclosure(Site& site, const Rect& area, const FenceStyle& style, float gateX = 0,
               float gateWidth = 0);

} // namespace Zolvan::Works
