#pragma once

#include "engine/ui/UiElement.h"

namespace Zolvan {

/// A control that a finger holds. It lets go whenever it might not hear of that finger lifting.
class HeldControl : public UiElement {
public:
    /// Lets go of the finger.
    virtual void ResetInput() = 0;

protected:
    void OnDisabled() override { ResetInput(); }

    void OnFocusChanged(bool focused) override
    {
        if (!focused)
            ResetInput();
    }

    void OnPauseChanged(bool paused) override { OnFocusChanged(!paused); }

private:
    friend struct TestAccess;
};

} // namespace Zolvan
