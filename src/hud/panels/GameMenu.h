#pragma once

#include "hud/HudPanel.h"

namespace Zolvan {

/// The central menu: a small tree of pages of large buttons. Panels add their own shortcuts, and
/// the page table says where each goes.
class GameMenu final : public HudPanel {
public:
    explicit GameMenu(CompactCityHud& hud);

    UiButton& AddShortcut(std::string caption, std::function<void()> action);
    /// Lays the shortcuts out. Called once, when every panel has added its own.
    void ArrangePages();

    /// An unknown name keeps the current page.
    void ShowPage(std::string_view name);
    /// To the page above, or out of the menu from the main page.
    void Back();
    std::string Page() const;

    Ref<UiButton> SoundButton() const { return sound; }
    Ref<UiButton> ExitButton() const { return exit; }
    Ref<UiButton> LeaveWorldButton() const { return leaveWorld; }
    Ref<UiButton> QuitGameButton() const { return quitGame; }
    Ref<UiButton> CancelExitButton() const { return cancelExit; }

    void Refresh() override;

private:
    void OnOpened() override;
    void OnEscape() override { Back(); }

    void AddOwnShortcuts();
    /// A shortcut to a view that is not one of the HUD's panels.
    template <class Target, class Action>
    void AddViewShortcut(std::string caption, Action open);
    Ref<UiButton> TakeShortcut(std::string_view caption);
    void BuildExitPage(SceneObject& page);
    void Leave(bool quitApplication);

    std::vector<Ref<UiButton>> unplaced;
    std::vector<Ref<SceneObject>> pages; ///< In the order of the page table.
    size_t current = 0;
    Ref<UiText> title;
    Ref<UiButton> back;
    Ref<UiText> hint;
    Ref<UiButton> sound;
    Ref<UiButton> cancelJob;
    Ref<UiButton> exit;
    Ref<UiButton> leaveWorld;
    Ref<UiButton> quitGame;
    Ref<UiButton> cancelExit;
};

} // namespace Zolvan
