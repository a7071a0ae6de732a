/*
 * Finds how many pixels a canvas unit takes, which nested canvases ask of the nearest canvas above
 * until a root measures the window.
 */
#include "engine/ui/UiCanvas.h"

#include "engine/os/Window.h"

namespace Zolvan {

bool UiCanvas::IsRoot() const
{
    const auto parent = Object().Parent();
    return !parent || !parent->GetInParents<UiCanvas>();
}

float UiCanvas::ScaleFactor() const
{
    if (!IsRoot())
        return Object().Parent()->GetInParents<UiCanvas>()->ScaleFactor();
    if (referenceSize.x <= 0 || referenceSize.y <= 0)
        return 1;
    const Vec2 screen = Max(Window::Size(), Vec2::One);
    const Vec2 ratio = screen / referenceSize;
    // A weighted geometric mean: 3840x1080 against 1920x1080 has ratios 2 and 1, so a match of 0.5
    // gives about 1.41.
    const float factor = std::pow(ratio.x, 1 - matchHeight) * std::pow(ratio.y, matchHeight);
    return minimumWidth > 0 ? std::min(factor, screen.x / minimumWidth) : factor;
}

UiPlacement UiCanvas::ScreenPlacement() const
{
    const float factor = ScaleFactor();
    return {Rect::Around(Vec2::Zero, Window::Size() / factor),
            Window::Size() / 2,
            {factor, 0},
            {0, factor}};
}

} // namespace Zolvan
