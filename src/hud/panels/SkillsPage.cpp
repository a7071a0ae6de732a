/*
 * Shows six skills as rows of text with a bar, and a button that asks for a practice. The first
 * four rows are driven by the BaseSkills table; boxing and shooting follow with texts of their
 * own, since they can be locked. The constructor lays out empty rows, and Refresh fills them in
 * three independent steps from the progression. Pressing the button just sends the request, so its
 * caption changes with a later Refresh.
 */
#include "hud/panels/SkillsPage.h"

#include "engine/core/Text.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/session/progression/SkillTraining.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

// One member pointer reads the same skill from two PlayerSkills values: the player's experience
// and the gain from a service.
struct BaseSkill {
    std::string_view name;
    int32_t PlayerSkills::*experience;
    std::string_view effect; ///< A format for the percentage.
    double percentPerLevel;
    std::string_view source; ///< A format for what a service brings.
};

// The first two sources have no placeholder. The formatting library ignores the argument left
// over, so one call in RefreshBaseSkills serves all four rows.
constexpr BaseSkill BaseSkills[] = {
    {"Выносливость", &PlayerSkills::endurance, "скорость +{}%", 2,
     "Ходьба: +1 за 10 м; тренировка"},
    {"Сила", &PlayerSkills::strength, "удар и пинок +{}%", 2, "Тренировка"},
    {"Общение", &PlayerSkills::communication, "лечение быстрее на {}%", 1.5,
     "Доставки, такси и службы: +{}"},
    {"Репутация", &PlayerSkills::reputation, "оплата курьера +{}%", 2,
     "Доставки, такси и службы: +{}"},
};

// The technique rows come right after the table, at indices 4 and 5. A new base skill shifts them
// both, and `rows` must then grow by one.
constexpr size_t BoxingRow = std::size(BaseSkills);
constexpr size_t ShootingRow = BoxingRow + 1;

} // namespace

using namespace UiKit;

SkillsPage::SkillsPage(SceneObject& page, NetworkProgression& progression)
    : page(page), progression(progression)
{
    Label(page, "Навыки сохраняются в аккаунте · 10 уровней", {0, 294}, {940, 38}, 21).color =
        UiTheme::Muted;
    for (int index = 0; index < int(rows.size()); ++index) {
        UiImage& row = Inset(page, "Skill", {0, 228 - 88 * index}, {920, 80});
        rows[index] = {LeftLabel(row, {}, {0, 7}, {884, 56}, 21),
                       Bar(row, "SkillTrack", {0, -28}, {884, 7})};
    }
    // The gains in the text are taken from the constant and follow it. The 12 and 60 seconds are
    // typed into the text and have to be changed by hand.
    constexpr PlayerSkills Gain = NetworkProgression::PracticeGain;
    Label(page,
          fmt::format("Тренировка: 12 секунд на месте. Движение прерывает её.\n"
                      "+{} силы, +{} выносливости · перерыв 60 секунд",
                      Gain.strength, Gain.endurance),
          {0, -292}, {940, 55}, 18)
        .color = UiTheme::Muted;
    // The parameter `progression` hides the member of the same name and is not captured, so the
    // lambda reaches the member through `this`.
    practice = Button(page, "Начать тренировку", {0, -361}, {920, 60},
                      [this] { this->progression->RequestPractice(); });
    Select(*practice, true);
}

void SkillsPage::Refresh()
{
    RefreshBaseSkills();
    RefreshTechniques();
    RefreshPractice();
}

// Turns raw experience into a level and the progress within it. With thresholds of 40 and 90, an
// experience of 60 shows 20/50 XP and a bar at 0.4.
void SkillsPage::RefreshBaseSkills()
{
    for (size_t index = 0; index < std::size(BaseSkills); ++index) {
        const BaseSkill& skill = BaseSkills[index];
        const int experience = progression->Skills().*skill.experience;
        const int level = NetworkProgression::Level(experience);
        const int earned = experience - NetworkProgression::Threshold(level);
        const int needed =
            NetworkProgression::Threshold(level + 1) - NetworkProgression::Threshold(level);
        const bool top = level == NetworkProgression::HighestLevel;
        // Level 1 brings no bonus, so the percentage counts the levels above it: level 3 at 1.5
        // per level gives 3%.
        const std::string effect = fmt::format(
            fmt::runtime(skill.effect), Text::Decimal((level - 1) * skill.percentPerLevel, 1));
        rows[index].label->text =
            fmt::format("{} · ур. {} · {} · {}\n{}", skill.name, level,
                        top ? "МАКСИМУМ" : fmt::format("{}/{} XP", earned, needed), effect,
                        fmt::format(fmt::runtime(skill.source),
                                    NetworkProgression::ServiceGain.*skill.experience));
        // At the top level the bar is full and the division is skipped. Below it the casts matter,
        // since dividing the integers would give 0 until the level is complete.
        rows[index].bar->fillAmount = top ? 1 : float(earned) / float(needed);
    }
}

// A technique at level 0 is locked, and its row tells how to unlock it. The bar runs over the
// whole experience range, not from level to level as for the base skills, while the 1000 in the
// text is typed in apart from the constant. At level 3 the fist bonus reads 9%.
void SkillsPage::RefreshTechniques()
{
    const PlayerSkills& skills = progression->Skills();
    const int boxing = progression->BoxingLevel();
    rows[BoxingRow].label->text =
        boxing > 0 ? fmt::format("Бокс · ур. {} · {}/1000 XP · сила кулака +{}%\n"
                                 "Джеб: ур. 1 · Хук: ур. 2 · Апперкот: ур. 4",
                                 boxing, skills.boxing, 3 * boxing)
                   : "Бокс · ЗАКРЫТО · завершите занятие у груши в спортзале";
    rows[BoxingRow].bar->fillAmount = float(skills.boxing) / PlayerSkills::MaximumTechniqueXp;

    const int shooting = progression->ShootingLevel();
    rows[ShootingRow].label->text =
        shooting > 0 ? fmt::format("Стрельба · ур. {} · {}/1000 XP\n"
                                   "Перезарядка быстрее на {}% · темп: бонус с ур. 3",
                                   shooting, skills.shooting, 2 * shooting)
                     : "Стрельба · ЗАКРЫТО · завершите учебную серию в тире";
    rows[ShootingRow].bar->fillAmount = float(skills.shooting) / PlayerSkills::MaximumTechniqueXp;
}

void SkillsPage::RefreshPractice()
{
    const int64_t wait = progression->PracticeWait();
    // A workout run by the lifestyle component counts as training too, so the caption asks the
    // player to stay put in both cases.
    const bool training =
        progression->Training() || progression->Require<NetworkLifestyle>().WorkingOut();
    // The first match wins: a running training hides the rest time, and the rest time hides the
    // advice about what prevents a start.
    practice->SetCaption(training ? "Тренировка идёт — оставайтесь на месте"
                         : wait > 0 ? fmt::format("Отдых · ещё {} с", wait)
                         : progression->CanPractice()
                             ? "Начать тренировку"
                             : "Тренировка — пешком, без розыска и служебных действий");
    practice->interactable =
        wait <= 0 && progression->Require<SkillTraining>().CanStart(TrainingKind::Practice);
}

} // namespace Zolvan
