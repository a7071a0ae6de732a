#pragma once

#include "content/kit/MeshBuilder.h"

namespace Zolvan {

/// A wheel that turns about x and looks the same from both sides.
struct WheelModel {
    float radius = 0.33f;
    float width = 0.22f;
    /// The rim's share of the radius.
    float rim = 0.66f;
    int spokes = 5;
    Color rimColor{0.8f, 0.82f, 0.85f};

    void Draw(MeshBuilder& mesh, bool fine) const;
};

} // namespace Zolvan
