#pragma once

#include "engine/ui/PointerEvent.h"
#include "game/characters/input/HeldControl.h"
#include <optional>

namespace Zolvan {

/// Collects one finger's drag for the camera. A drag across the screen's shorter side is 1.
class TouchLookArea final : public HeldControl, public IPressHandler, public IDragHandler {
public:
    std::optional<int> ActivePointerId() const { return activePointerId; }

    /// The drag since the last call, plus this frame's desktop look while the area is in use.
    Vec2 ConsumeDelta();

    /// Lets go of the finger and forgets its drag.
    void ResetInput() override;

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    bool UsesDragThreshold() const override { return false; }

private:
    friend struct TestAccess;

    std::optional<int> activePointerId;
    Vec2 previousPosition;
    Vec2 pendingDelta;
    Vec2 screenSize;
};

} // namespace Zolvan
