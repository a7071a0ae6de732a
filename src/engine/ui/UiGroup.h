#pragma once

#include "engine/ui/UiElement.h"

namespace Zolvan {

/// Fades or mutes everything on and below its object while leaving it running.
class UiGroup final : public UiElement {
public:
    float alpha = 1;
    bool takesHits = true; ///< Off, pointers pass through.
    bool interactable = true;

    /// Sets all three at once.
    void Show(bool shown)
    {
        alpha = shown ? 1 : 0;
        takesHits = shown;
        interactable = shown;
    }
};

} // namespace Zolvan
