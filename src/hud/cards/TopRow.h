#pragma once

#include "hud/HudElement.h"

namespace Zolvan {

/// The menu button, and the parts of other views that the HUD adopts: it moves some into its own
/// rectangle, hides those it has replaced, and shows the rest only while the player is free.
class TopRow final : public HudElement {
public:
    explicit TopRow(CompactCityHud& hud);

    Ref<UiButton> MenuButton() const { return menuButton; }

    void Update(bool free) override;
    void Reset() override;

private:
    Ref<UiGroup> Adopt(SceneObject& object);
    void AdoptJournal();
    void AdoptCourierView();
    void AdoptConnectionScreen();

    Ref<UiButton> menuButton;
    /// Groups hide them, so that their own updates keep running.
    std::vector<Ref<UiGroup>> shownWhileFree;
    std::vector<Ref<UiGroup>> replaced;
    std::vector<Ref<UiGroup>> connectionButtons;
    Ref<UiGroup> bag;
    Ref<UiGroup> stick;
    Ref<UiGroup> clock;
};

} // namespace Zolvan
