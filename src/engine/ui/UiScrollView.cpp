/*
 * Scrolls by moving `content` up from its top anchor, with `position.y` as the only record of the
 * offset. Drag, wheel and the late update all pass through `ScrollTo`, which limits it to `Range`.
 */
#include "engine/ui/UiScrollView.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float UnitsPerNotch = 60;

} // namespace

float UiScrollView::Offset() const
{
    return content ? content->position.y : 0;
}

void UiScrollView::ScrollTo(float offset)
{
    if (content)
        content->position.y = std::clamp(offset, 0.0f, Range());
}

float UiScrollView::Range() const
{
    return content ? std::max(content->Extent().y - Frame().Extent().y, 0.0f) : 0;
}

void UiScrollView::OnDrag(const PointerEvent& event)
{
    const UiPlacement view = Frame().Placement();
    // Converting both ends of the movement turns pixels into view units: at 2 pixels per unit, a
    // drag of 30 pixels scrolls 15.
    const Vec2 moved = view.ToLocal(event.position) - view.ToLocal(event.position - event.delta);
    ScrollTo(Offset() + moved.y);
}

void UiScrollView::OnScroll(const PointerEvent& event)
{
    ScrollTo(Offset() - event.scroll.y * UnitsPerNotch);
}

/// The content may have shrunk.
void UiScrollView::OnLate()
{
    ScrollTo(Offset());
}

} // namespace Zolvan
