#pragma once

#include "game/shared/Cooldown.h"
#include "hud/HudPanel.h"

namespace Zolvan {

/// The newcomer's guide from a first hero to a first car, and the invitation that offers it.
class FirstStepsPanel final : public HudPanel {
public:
    explicit FirstStepsPanel(CompactCityHud& hud);

    bool HintVisible() const { return invitation->ActiveSelf(); }
    /// For good, for this character on this device.
    void DismissHint();
    void HideHint() { invitation->SetActive(false); }
    /// Empty until the exchange has named the character.
    const std::string& PreferenceKey() const { return preferenceKey; }

    void Refresh() override;
    void Update(bool free) override;

private:
    SceneObject& AddCard(std::string name, Vec2 position, std::string title);
    void BuildCards();
    void BuildInvitation();
    void RefreshGarage();
    void RefreshWork();
    bool PaymentReady() const;
    void OpenStoryContract(int id);
    void TrackGarage();

    Ref<UiText> heading;
    Ref<UiText> heroText;
    Ref<UiText> workText;
    Ref<UiText> garageText;
    Ref<UiButton> jobButton;
    Ref<UiButton> buy;
    Ref<UiButton> take;
    Ref<UiButton> store;
    Ref<UiButton> route;
    Ref<SceneObject> invitation;
    std::string preferenceKey;
    Cooldown nextInvitationCheck;
};

} // namespace Zolvan
