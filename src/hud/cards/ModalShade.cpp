/*
 * Fades a full-cover fill in while at least one HUD panel is open and out again when none is.
 */
#include "hud/cards/ModalShade.h"

#include "hud/HudPanel.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr Color Shade{0, 0.02f, 0.03f, 0.48f};
constexpr float FadeSeconds = 0.12f;

} // namespace

ModalShade::ModalShade(CompactCityHud& hud)
    : HudElement(hud), shade(UiKit::Fill(UiKit::Cover(hud, "ModalShade"), Shade.WithAlpha(0)))
{
    shade->takesHits = false;
    shade->Object().SetAsFirstSibling();
}

void ModalShade::Update(bool)
{
    const bool dimmed = std::ranges::any_of(hud.Panels(), &HudPanel::IsOpen);
    // Moves at a constant rate on unscaled time: a 0.03 s frame changes alpha by 0.12, a full fade
    // taking 0.12 s.
    shade->color.a = Math::MoveTowards(shade->color.a, dimmed ? Shade.a : 0,
                                       Shade.a * Clock::UnscaledDelta() / FadeSeconds);
}

} // namespace Zolvan
