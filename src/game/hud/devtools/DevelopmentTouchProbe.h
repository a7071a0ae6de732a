#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"

namespace Zolvan {

/// Notes the fingers that press its control in `DevelopmentTouchState`.
class DevelopmentTouchProbe final : public Component, public IPressHandler {
public:
    /// Gives a probe to every control on or below `root` that has none, inactive ones included.
    static void Install(SceneObject& root);

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

private:
    void OnDisabled() override;
    void OnFocusChanged(bool focused) override;
    void OnPauseChanged(bool paused) override;
};

} // namespace Zolvan
