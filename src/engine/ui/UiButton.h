#pragma once

#include "engine/core/Event.h"
#include "engine/ui/UiControl.h"

#include <string>

namespace Zolvan {

class UiImage;
class UiText;

class UiButton final : public UiControl {
public:
    Event<> Clicked;

    /// Raises `Clicked` even when the button is hidden or out of use.
    void Click();

    /// The first text below the button. Throws when there is none.
    UiText& Caption() const;
    void SetCaption(std::string_view caption) const;
    /// The image on the button's own object. Throws when there is none.
    UiImage& Background() const;

    void OnPointerClick(const PointerEvent& event) override;
};

} // namespace Zolvan
