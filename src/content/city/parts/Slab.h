#pragma once

#include "content/city/site/Site.h"

namespace Zolvan {

/// A block of flats, long or tall. Its origin is the middle of its plan; its doors face +z.
struct Slab {
    float length = 60;
    float depth = 14;
    int storeys = 9;
    Color wall;
    /// Of the balconies and the attic.
    Color accent;
    int seed = 0;
    /// Off for a house whose place draws a door of its own.
    bool porches = true;

    float Height() const;
    Outline Plan(const Spot& spot) const;
    void Draw(MeshBuilder& mesh, Detail detail) const;
    void Build(Site& site, const Spot& spot) const;
};

} // namespace Zolvan
