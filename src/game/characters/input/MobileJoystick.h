#pragma once

#include "engine/ui/PointerEvent.h"
#include "game/characters/input/HeldControl.h"
#include <optional>

namespace Zolvan {

/// A floating stick: a touch anywhere on the left half of its parent puts the base under the
/// finger. It is authored as the base, with the knob in it, and rearranges itself when created.
class MobileJoystick final : public HeldControl, public IPressHandler, public IDragHandler {
public:
    /// The knob; a direct child.
    Ref<UiRect> handle;
    /// The share of the travel that gives no output.
    float deadZone = 0.12f;
    /// The share of the room inside the base that the knob travels.
    float travelFraction = 1;

    /// Of length 0 to 1.
    Vec2 Value() const { return value; }
    std::optional<int> ActivePointerId() const { return activePointerId; }
    bool VisualVisible() const;

    void ResetInput() override;

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    bool UsesDragThreshold() const override { return false; }

private:
    friend struct TestAccess;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLate() override;

    void SetTakesHits(bool takesHits);

    Ref<UiRect> background;
    std::optional<int> activePointerId;
    Vec2 value;
    // As they were at the touch.
    Vec2 touchOrigin;
    Vec2 areaSize;
    Vec2 screenSize;
};

} // namespace Zolvan
