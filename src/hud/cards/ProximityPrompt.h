#pragma once

#include "hud/cards/CardStack.h"

namespace Zolvan {

/// A small button at the bottom centre of the HUD that offers something nearby. It starts hidden.
class ProximityPrompt final : public HudElement {
public:
    ProximityPrompt(CompactCityHud& hud, std::string caption, float y, Vec2 size,
                    std::function<void()> action)
        : HudElement(hud), button(UiKit::Button(hud, std::move(caption), {0, y}, size,
                                                std::move(action), Anchor::Bottom))
    {
        UiKit::Select(*button, true);
        hud.Find<CardStack>()->Add(button->Frame());
        Hide();
    }

    /// Most offers are out of use for someone unconscious.
    void Show(std::string_view caption, bool whileUnconscious = false) const
    {
        button->SetCaption(caption);
        button->interactable = whileUnconscious || PlayerAlive();
        UiKit::SetActive(button, true);
    }

    void Hide() const { UiKit::SetActive(button, false); }

private:
    Ref<UiButton> button;
};

} // namespace Zolvan
