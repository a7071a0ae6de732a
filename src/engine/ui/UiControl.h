#pragma once

#include "engine/core/Color.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/UiElement.h"

namespace Zolvan {

/// Something the user presses. Its image shows its state, and it fades when out of use.
class UiControl : public UiElement, public IPressHandler {
public:
    bool interactable = true;
    /// Off for a control that is out of use because it is the chosen one.
    bool fadesOutOfUse = true;

    /// Also asks the groups above it.
    bool IsInteractable() const;
    /// The multiplier of its image's colours: lighter under the mouse, darker while held.
    Color StateTint() const;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;

protected:
    void OnDisabled() override;

private:
    bool held = false;
    bool hovered = false;
};

} // namespace Zolvan
