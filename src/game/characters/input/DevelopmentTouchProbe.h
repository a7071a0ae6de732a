#pragma once

#include "engine/ui/PointerEvent.h"
#include "game/characters/input/HeldControl.h"

namespace Zolvan {

/// Notes the fingers that press its control in `DevelopmentTouchState`.
class DevelopmentTouchProbe final : public HeldControl, public IPressHandler {
public:
    /// Gives a probe to every control on or below `root` that has none, inactive ones included.
    static void Install(SceneObject& root);

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void ResetInput() override;
};

} // namespace Zolvan
