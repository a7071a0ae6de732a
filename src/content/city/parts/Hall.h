#pragma once

#include "content/city/site/Site.h"

namespace Zolvan {

/// A modern building under one flat roof: a mall, a gym, a depot. Its origin is the middle of its
/// front, which faces +z.
struct Hall {
    float width = 30;
    float depth = 20;
    float height = 8;
    Color wall;
    Color accent;
    /// A shed has ribbed metal walls and roller doors in place of glass.
    bool shed = false;

    Reach Extent() const;
    /// The walls with all that stands out from them, but for the porch.
    Bounds Body() const;
    void Draw(MeshBuilder& mesh, Detail detail) const;

    /// Draws it as scenery, makes it solid and, unless it is empty, puts the title over the door.
    void Build(Site& site, const Spot& spot, const std::string& title) const;
    void MakeSolid(Site& site, const Spot& spot) const;
    static void MakePorchSolid(Site& site, const Spot& spot);
    void Name(Site& site, const Spot& spot, const std::string& title) const;
};

} // namespace Zolvan
