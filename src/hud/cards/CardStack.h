#pragma once

#include "hud/HudElement.h"

#include <vector>

namespace Zolvan {

/// Keeps the cards and prompts at the top centre and at the bottom centre from covering each other:
/// one whose place is taken moves towards the middle of the screen.
class CardStack final : public HudElement {
public:
    explicit CardStack(CompactCityHud& hud) : HudElement(hud) {}

    /// The card is anchored at the top or the bottom, and stands in the place it has when alone.
    void Add(UiRect& card);
    /// Once every element has shown or hidden its cards.
    void Arrange();

private:
    struct Entry {
        Ref<UiRect> card;
        float margin; ///< Between it and its edge of the screen, when it is alone.
    };

    // Nearest to the edge first.
    std::vector<Entry> top;
    std::vector<Entry> bottom;
};

} // namespace Zolvan
