#pragma once

#include "hud/HudPanel.h"
#include "hud/panels/PersonalPathPage.h"
#include "hud/panels/SkillsPage.h"

#include <optional>

namespace Zolvan {

/// The character's growth, on two pages: the personal path and the skills.
class DevelopmentPanel final : public HudPanel {
public:
    explicit DevelopmentPanel(CompactCityHud& hud);

    void ShowPage(bool showSkills);
    /// Opens on the group of the personal path that holds the goal.
    void OpenOnGoal(int goal);

    void Refresh() override;

private:
    void OnOpened() override { ShowPage(false); }
    /// Leads to where the selected group of goals is advanced.
    void FollowPersonalPath();
    void RouteToGym(bool boxing);

    Ref<UiText> title;
    Ref<UiButton> pathTab;
    Ref<UiButton> skillsTab;
    std::optional<SkillsPage> skills;
    std::optional<PersonalPathPage> path;
    Ref<SceneObject> destination;
};

} // namespace Zolvan
