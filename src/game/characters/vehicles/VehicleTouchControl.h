#pragma once

#include "engine/ui/PointerEvent.h"
#include "game/characters/input/HeldControl.h"
#include <optional>

namespace Zolvan {

/// A button that counts for as long as one pointer holds it. Sliding off lets go.
class VehicleTouchControl final : public HeldControl, public IPressHandler {
public:
    float Value() const { return pointerId ? 1 : 0; }
    std::optional<int> PointerId() const { return pointerId; }
    void ResetInput() override { pointerId.reset(); }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override { OnPointerUp(event); }

private:
    std::optional<int> pointerId;
};

} // namespace Zolvan
