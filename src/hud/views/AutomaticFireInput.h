#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"

namespace Zolvan {

class NetworkCombat;

/// On the shoot button: keeps the automatic weapon firing while the button or its key is held.
class AutomaticFireInput final : public Component, public IPressHandler {
public:
    Ref<NetworkCombat> combat;

    void OnPointerDown(const PointerEvent&) override { held = true; }
    void OnPointerUp(const PointerEvent&) override { held = false; }
    void OnPointerExit(const PointerEvent&) override { held = false; }

private:
    void OnFrame() override;
    void OnDisabled() override { held = false; }
    void OnFocusChanged(bool focused) override { held = held && focused; }

    bool held = false;
};

} // namespace Zolvan
