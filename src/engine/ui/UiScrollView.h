#pragma once

#include "engine/ui/PointerEvent.h"
#include "engine/ui/UiElement.h"

namespace Zolvan {

/// Scrolls `content` up and down inside its own rectangle, by drag and by wheel. Give its object
/// a `UiMask` and a graphic to be hit, as `UiKit::ScrollView` does.
class UiScrollView final : public UiElement, public IDragHandler, public IScrollHandler {
public:
    /// A child whose anchors and pivot lie on its top edge. Its height is the owner's to set.
    Ref<UiRect> content;

    /// Units scrolled from the top, 0 to `Range()`.
    float Offset() const;
    void ScrollTo(float offset);
    /// How much taller the content is than the view.
    float Range() const;

    void OnDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;

private:
    void OnLate() override;
};

} // namespace Zolvan
