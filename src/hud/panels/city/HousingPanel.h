/*
 * Declares the apartment window, whose purchase button keeps a pending confirmation between
 * presses.
 */
#pragma once

#include "hud/HudPanel.h"
#include "hud/cards/ProximityPrompt.h"

namespace Zolvan {

class NetworkHousing;

/// Buying, upgrading, entering and leaving the player's apartment. Paying takes a second press.
class HousingPanel final : public HudPanel {
public:
    explicit HousingPanel(CompactCityHud& hud);

    // The three accessors hand out the buttons for use through the hud.
    const Ref<UiButton>& BuyButton() const { return buy; }
    const Ref<UiButton>& EnterButton() const { return enter; }
    const Ref<UiButton>& ExitButton() const { return exit; }

    void Refresh() override;
    void Update(bool free) override;

private:
    // Drops a pending confirmation, so a reopened window again needs two presses to pay.
    void OnClosed() override { confirming = false; }

    void PressBuy();
    std::string_view Whereabouts() const;

    Ref<NetworkHousing> housing;
    ProximityPrompt prompt;
    Ref<UiText> text;
    Ref<UiButton> buy;
    Ref<UiButton> enter;
    Ref<UiButton> exit;
    bool confirming = false;
};

} // namespace Zolvan
