#pragma once

#include "engine/ui/UiElement.h"

namespace Zolvan {

/// The root of an interface drawn over the whole screen, or, inside another canvas, a part of it
/// with an order of its own. Children draw over their parents and later siblings over earlier.
class UiCanvas final : public UiElement {
public:
    /// Higher orders draw on top and are hit first.
    int sortingOrder = 0;
    /// Without it a nested canvas keeps its place in its parent's order.
    bool overrideSorting = false;
    /// The screen size at which a unit is a pixel; zero keeps it a pixel always. Root only.
    Vec2 referenceSize{1920, 1080};
    /// Scale with the screen's width (0), its height (1) or something between. Root only.
    float matchHeight = 0.5f;
    /// A narrow screen is scaled down further, to be at least this many units wide. Root only.
    float minimumWidth = 0;

    bool IsRoot() const;
    /// Pixels to a canvas unit.
    float ScaleFactor() const;
    /// The screen in this canvas's units.
    UiPlacement ScreenPlacement() const;
};

} // namespace Zolvan
