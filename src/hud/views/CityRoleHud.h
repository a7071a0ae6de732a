#pragma once

#include "engine/scene/Component.h"
#include "game/conflict/roles/NetworkCityRole.h"

namespace Zolvan {

class UiButton;
class UiText;

/// The owner's role bar, which points to the nearest target, and the panel where a role is chosen.
class CityRoleHud final : public Component {
public:
    Ref<NetworkCityRole> role;
    Ref<UiText> status;
    Ref<UiText> notice;
    Ref<UiText> actionText;
    Ref<UiButton> menuButton;
    Ref<UiButton> actionButton;
    Ref<UiButton> cancelButton;
    Ref<UiButton> closeButton;
    /// In the order of `CityRole`.
    std::vector<Ref<UiButton>> choices;
    Ref<SceneObject> panel;

    bool PanelOpen() const { return panel->ActiveSelf(); }
    void Toggle();
    void Close();
    void ClosePanel() { Close(); }
    /// Starts the role's action on the nearest target.
    void Act();

private:
    void OnCreated() override;
    void OnFrame() override;
    void RefreshButtons();
    void RefreshStatus();
    void RefreshNotice();
    std::string_view DirectionWord() const;

    NetworkObjectTarget selected;
    Cooldown scans;
};

} // namespace Zolvan
