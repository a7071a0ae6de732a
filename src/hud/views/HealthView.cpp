/*
 * Copies the player's health into the bar, the number, the injuries line and the unconscious
 * panel. Refresh does all of it, on each change event and once a second. The subscription lasts
 * only while the view is enabled.
 */
#include "hud/views/HealthView.h"

#include "game/conflict/health/NetworkHealth.h"
#include "game/shared/UiKit.h"

namespace Zolvan {

const std::string& HealthView::Caption() const
{
    return valueText->text;
}

void HealthView::OnEnabled()
{
    health->Changed.Subscribe(*this, &HealthView::Refresh);
    Refresh();
}

void HealthView::OnDisabled()
{
    if (health)
        health->Changed.Unsubscribe(*this);
}

void HealthView::OnFrame()
{
    // The recovery time counts down without any change of state.
    if (refreshes.TryStart(1))
        Refresh();
}

void HealthView::Refresh()
{
    // The line is created on the first refresh, because it takes its parent and font from
    // valueText, which must be set by then.
    if (!injuriesText)
        AddInjuriesText();
    injuriesText->text = health->RecoveryCaption();
    injuriesText->Object().SetActive(!injuriesText->text.empty());

    const int current = health->CurrentHealth();
    const int maximum = health->MaximumHealth();
    // 30 of 120 fills 0.25; a maximum of zero gives an empty bar instead of a division by zero.
    fill->fillAmount = maximum > 0 ? static_cast<float>(current) / static_cast<float>(maximum) : 0;
    valueText->text = fmt::format("{} / {}", current, maximum);
    unconsciousPanel->SetActive(current <= 0);
}

void HealthView::AddInjuriesText()
{
    UiText& text =
        UiKit::Label(valueText->Object().Parent(), "", {0, -9}, {390, 65}, 18, Anchor::Bottom);
    text.Object().SetName("InjuryStatus");
    text.Require<UiRect>().pivot = Anchor::Top;
    text.font = valueText->font;
    text.style.alignment = TextAlignment::UpperCenter;
    text.bestFitMinimum = 12;
    text.color = {1, 0.72f, 0.4f};
    injuriesText = UiKit::Backed(text);
}

} // namespace Zolvan
