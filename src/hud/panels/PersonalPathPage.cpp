/*
 * Shows the personal level, a suggested goal and the goals of one group at a time. The constructor
 * builds the widgets once, and Refresh refills them from the progression and the journey. Two
 * numbers steer the page: `group` decides which goals the rows stand for, and `shownSuggestion`
 * holds the goal last offered by the suggestion button. Tab, reward, pin and suggestion presses
 * change something and then refresh the whole page, since a single change can touch the tabs, the
 * summary and the rows together.
 */
#include "hud/panels/PersonalPathPage.h"

#include "game/session/progression/NetworkProgression.h"
#include "game/session/progression/PersonalPath.h"
#include "hud/cards/PersonalJourney.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>

namespace Zolvan {
namespace {

/// By group.
constexpr std::string_view NextSteps[] = {
    "Как развиваться · навыки и тренировка",
    "Найти работу · открыть биржу",
    "Путь к боксу · спортзал на карте",
    "Путь к стрельбе · тир на карте",
};

} // namespace

using namespace UiKit;
using PersonalProgress::GoalsPerGroup;

// The level, summary and footer texts start out empty, so the page needs a Refresh before it is
// shown.
PersonalPathPage::PersonalPathPage(SceneObject& page, NetworkProgression& progression,
                                   PersonalJourney& journey, std::function<void()> nextStep)
    : page(page), progression(progression), journey(journey)
{
    rank = Title(page, {}, {0, 288}, {900, 44}, 29);
    rank->color = UiTheme::Gold;
    levelBar = Bar(page, "Mastery", {0, 256}, {900, 7});
    summary = Label(page, {}, {0, 222}, {900, 50}, 18);
    summary->color = UiTheme::Muted;
    suggestion = Button(
        page, "SuggestedPersonalGoal", {0, 170}, {908, 40}, [this] { SelectSuggestedGoal(); },
        Anchor::Center, 19);

    // NextSteps sets the number of tabs, so its entries must keep the order of the groups. The
    // four tabs are centred around index 1.5, at x = -345, -115, 115 and 345.
    for (int index = 0; index < int(std::size(NextSteps)); ++index) {
        const auto select = [this, index] {
            group = index;
            Refresh();
        };
        tabs.push_back(Button(page, std::string(PersonalProgress::PathName(index)),
                              {(index - 1.5f) * 230, 118}, {218, 44}, select, Anchor::Center, 20));
    }
    for (int row = 0; row < GoalsPerGroup; ++row)
        BuildMilestone(row);

    footer = Label(page, {}, {0, -318}, {900, 64}, 17);
    footer->color = UiTheme::Muted;
    nextAction = Button(page, "PersonalNextAction", {0, -376}, {908, 44}, std::move(nextStep),
                        Anchor::Center, 20);
}

void PersonalPathPage::Refresh()
{
    RefreshLevel();
    RefreshSuggestion();
    for (int index = 0; index < int(tabs.size()); ++index) {
        const std::string_view name = PersonalProgress::PathName(index);
        // Group g owns the goals from g * GoalsPerGroup on. With three goals to a group, the tab
        // at index 2 counts goals 6, 7 and 8.
        const int ready = ReadyGoals(index * GoalsPerGroup, GoalsPerGroup);
        // The conditional yields a string view, which may look into the temporary formatted
        // string. That string lives until the end of this statement, so the view must not be kept
        // in a variable.
        tabs[index]->SetCaption(ready > 0 ? fmt::format("{} · +{}", name, ready) : name);
        Select(*tabs[index], index == group);
    }
    for (int row = 0; row < GoalsPerGroup; ++row)
        RefreshMilestone(row);
    footer->text =
        fmt::format("{}\n{}", PersonalProgress::Source(group), progression->PersonalNotice());
    nextAction->SetCaption(NextSteps[group]);
}

// The plates lie 125 apart, and the widgets are listed in the field order of Milestone. The
// buttons capture the row and not a goal: GoalAt works out the goal at the time of the press, so
// the same buttons serve whichever group is selected.
void PersonalPathPage::BuildMilestone(int row)
{
    UiImage& plate = Inset(page, fmt::format("Milestone{}", row), {0, 29 - 125 * row}, {908, 117});
    milestones[row] = {LeftLabel(plate, {}, {-128, 9}, {610, 70}, 21),
                       Bar(plate, "MilestoneProgress", {-128, -38}, {610, 7}),
                       Button(
                           plate, fmt::format("PersonalReward{}", row), {326, 25}, {225, 44},
                           [this, row] {
                               progression->RequestPersonalReward(GoalAt(row));
                               Refresh();
                           },
                           Anchor::Center, 19),
                       Button(
                           plate, fmt::format("PersonalPin{}", row), {326, -26}, {225, 44},
                           [this, row] { TogglePin(GoalAt(row)); }, Anchor::Center, 19)};
}

// Counts over the half-open range from `first` to `first + count`, adding 1 for a ready goal. The
// tabs pass the range of one group, the summary the range of all goals.
int PersonalPathPage::ReadyGoals(int first, int count) const
{
    int ready = 0;
    for (int goal = first; goal < first + count; ++goal)
        ready += progression->PersonalReady(goal);
    return ready;
}

void PersonalPathPage::TogglePin(int goal)
{
    if (journey->Pinned() == goal)
        journey->Unpin();
    else
        journey->Pin(goal);
    Refresh();
}

// Acts on the goal named in the caption rather than asking for a new suggestion, which might
// differ by now. The goal may also have been claimed since the last Refresh, hence the second
// look; -1 means nothing was offered.
void PersonalPathPage::SelectSuggestedGoal()
{
    if (journey->Ready() && shownSuggestion >= 0 &&
        !progression->PersonalClaimed(shownSuggestion)) {
        SelectGroupOf(shownSuggestion);
        // A ready goal is just brought into view, where its reward button is. One still in
        // progress is pinned as well, matching the two captions set in RefreshSuggestion.
        if (!progression->PersonalReady(shownSuggestion))
            journey->Pin(shownSuggestion);
    }
    Refresh();
}

// Progress is counted from the threshold of the current level, not from zero. With thresholds of
// 100 and 250 and a score of 160, the text reads 60 / 150 and the bar stands at 0.4. At the top
// level neither number is used: the bar is full and the text says so.
void PersonalPathPage::RefreshLevel()
{
    const int level = progression->PersonalLevel();
    const bool top = level == PersonalProgress::MaximumLevel;
    const int earned = progression->PersonalScore() - PersonalProgress::Threshold(level);
    const int needed = PersonalProgress::Threshold(level + 1) - PersonalProgress::Threshold(level);
    rank->text = fmt::format("УРОВЕНЬ {} / {}", level, PersonalProgress::RankName(level));
    levelBar->fillAmount = top ? 1 : Math::InverseLerp(0, needed, earned);
    // The claims are a bit mask with one bit per goal, so the number of set bits is the number of
    // rewards taken: binary 1011 gives 3.
    summary->text = fmt::format("{} · награды {}/12 · доступно {}\nНавыки (включая стартовые) + 15 "
                                "за работу · до 100 работ",
                                top ? "Максимальный уровень"
                                    : fmt::format("{} / {} до следующего уровня", earned, needed),
                                std::popcount(unsigned(progression->PersonalClaims())),
                                ReadyGoals(0, PersonalProgress::Count));
}

// Stores the suggestion for SelectSuggestedGoal before writing the caption. A negative goal means
// none is left, and the button goes out of use. The percentage multiplies before the integer
// division, so 7 of 20 gives 35 and not 0, and a negative value counts as 0.
void PersonalPathPage::RefreshSuggestion()
{
    const PersonalProgressFacts facts = progression->PersonalFacts();
    const int goal = shownSuggestion =
        PersonalProgress::Suggest(progression->PersonalClaims(), facts);
    suggestion->interactable = journey->Ready() && goal >= 0;
    if (goal < 0)
        suggestion->SetCaption("Все 12 наград получены · продолжай жизнь в городе");
    else if (progression->PersonalReady(goal))
        suggestion->SetCaption(
            fmt::format("Готова награда: {} · показать", PersonalProgress::Title(goal)));
    else
        suggestion->SetCaption(fmt::format("Следить: {} · {}%", PersonalProgress::Title(goal),
                                           std::max(PersonalProgress::Value(goal, facts), 0) * 100 /
                                               PersonalProgress::Target(goal)));
}

void PersonalPathPage::RefreshMilestone(int row)
{
    const auto& [label, bar, reward, pin] = milestones[row];
    const int goal = GoalAt(row);
    const PersonalProgressFacts facts = progression->PersonalFacts();
    const bool claimed = progression->PersonalClaimed(goal);
    const bool ready = progression->PersonalReady(goal);
    const bool pinned = journey->Pinned() == goal;

    label->text =
        fmt::format("{}\n{} · награда {} ₽", PersonalProgress::Title(goal),
                    PersonalJourney::GoalCount(goal, facts), PersonalProgress::RewardRubles(goal));
    bar->fillAmount = PersonalJourney::GoalShare(goal, facts);
    bar->color = ready ? UiTheme::Gold : UiTheme::Accent;
    // A ready reward also waits until the request channel is free, so the button can be
    // highlighted and still not respond.
    reward->interactable = ready && progression->Require<PersonalPath>().requests.Ready();
    // Claimed is tested first and therefore wins over ready.
    reward->SetCaption(claimed ? "Получено" : ready ? "Забрать награду" : "В процессе");
    Select(*reward, ready);
    // A claimed goal cannot be pinned anew, but one that is still pinned keeps its button, or
    // there would be no way to unpin it here.
    pin->interactable = journey->Ready() && (!claimed || pinned);
    pin->SetCaption(pinned ? "Убрать цель" : claimed ? "Цель закрыта" : "Следить за целью");
    Select(*pin, pinned);
}

} // namespace Zolvan
