/*
 * Declares a page that shows one group of goals at a time through a fixed set of rows. The
 * selected group and a row number together name a goal, and changing the group takes effect on
 * screen with the next Refresh.
 */
#pragma once

#include "game/session/progression/PersonalProgress.h"
#include "game/shared/UiKit.h"

#include <array>

namespace Zolvan {

class NetworkProgression;
class PersonalJourney;

/// The personal level, and the twelve goals in their four groups with their rewards and pins.
class PersonalPathPage {
public:
    // The order must match the tab indices, because SelectedGroup casts `group` straight to this
    // type.
    enum class Group : uint8_t { City, Career, Boxing, Shooting };

    PersonalPathPage(SceneObject& page, NetworkProgression& progression, PersonalJourney& journey,
                     std::function<void()> nextStep);

    SceneObject& Page() const { return *page; }
    Group SelectedGroup() const { return Group(group); }
    // The reverse of GoalAt: with three goals to a group, goal 7 gives group 2. It does not
    // redraw, so the caller refreshes afterwards.
    void SelectGroupOf(int goal) { group = goal / PersonalProgress::GoalsPerGroup; }
    void Refresh();

private:
    struct Milestone {
        Ref<UiText> label;
        Ref<UiImage> bar;
        Ref<UiButton> reward;
        Ref<UiButton> pin;
    };

    void BuildMilestone(int row);
    int GoalAt(int row) const { return group * PersonalProgress::GoalsPerGroup + row; }
    int ReadyGoals(int first, int count) const;
    void TogglePin(int goal);
    void SelectSuggestedGoal();
    void RefreshLevel();
    void RefreshSuggestion();
    void RefreshMilestone(int row);

    Ref<SceneObject> page;
    Ref<NetworkProgression> progression;
    Ref<PersonalJourney> journey;
    int group = 0;
    // The goal offered by the last RefreshSuggestion; -1 before the first one.
    int shownSuggestion = -1;

    Ref<UiText> rank;
    Ref<UiImage> levelBar;
    Ref<UiText> summary;
    Ref<UiButton> suggestion;
    std::vector<Ref<UiButton>> tabs;
    std::array<Milestone, PersonalProgress::GoalsPerGroup> milestones;
    Ref<UiText> footer;
    Ref<UiButton> nextAction;
};

} // namespace Zolvan
