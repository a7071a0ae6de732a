/*
 * Sorts cards into a top and a bottom column by their margin when alone, then piles up the visible
 * ones from the edge inwards.
 */
#include "hud/cards/CardStack.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float Gap = 8;

} // namespace

void CardStack::Add(UiRect& card)
{
    std::vector<Entry>& column = card.anchorMin == Anchor::Top ? top : bottom;
    const float margin = std::abs(card.position.y) - card.size.y / 2;
    column.insert(std::ranges::upper_bound(column, margin, {}, &Entry::margin), {card, margin});
}

void CardStack::Arrange()
{
    const auto pileUp = [](const std::vector<Entry>& column, float direction) {
        float taken = 0;
        for (const auto& [card, margin] : column) {
            if (!card->Object().ActiveSelf())
                continue;
            // Two cards with margin 72 and heights 72 and 166: the first ends at 144, the second
            // starts at 152, ends at 318 and has its centre at 235.
            taken = std::max(margin, taken + Gap) + card->size.y;
            card->position.y = direction * (taken - card->size.y / 2);
        }
    };
    pileUp(top, -1);
    pileUp(bottom, 1);
}

} // namespace Zolvan
