/*
 * Compares two standings of a character and queues short notices about what has improved. Levels
 * and goals come first; skill gains are told only when neither has changed. The queue is bounded,
 * and Take hands the notices out one at a time.
 */
#include "hud/cards/JourneyNotices.h"

#include <fmt/format.h>

#include <bit>

namespace Zolvan {
namespace {

// Measured against the sum of all gains in one change, not against a single skill.
constexpr int SmallestGainTold = 5;
constexpr int GainsNamed = 2;

struct Skill {
    std::string_view name;
    int32_t PersonalProgressFacts::*points;
};

// The order matters: when more than two skills grow, the first two in this table are named.
constexpr Skill Skills[] = {
    {"Выносливость", &PersonalProgressFacts::endurance},
    {"Сила", &PersonalProgressFacts::strength},
    {"Общение", &PersonalProgressFacts::communication},
    {"Репутация", &PersonalProgressFacts::reputation},
    {"Бокс", &PersonalProgressFacts::boxing},
    {"Стрельба", &PersonalProgressFacts::shooting},
};

// Needs at least one bit set. With goals 0b0110, a pinned goal 2 gives 2, while a pinned 0 or -1
// gives the lowest set bit, 1. The sign is tested first because a shift by a negative count is
// undefined.
int NoticeGoal(int goals, int pinnedGoal)
{
    return pinnedGoal >= 0 && (goals >> pinnedGoal & 1) ? pinnedGoal
                                                        : std::countr_zero(unsigned(goals));
}

} // namespace

void JourneyNotices::Announce(const JourneyStanding& before, const JourneyStanding& now,
                              int pinnedGoal)
{
    // Keeps only the bits that have appeared: 0b0011 before and 0b0110 now give 0b0100. A bit that
    // has gone is no news.
    const int newlyReady = now.ready & ~before.ready;
    const int newlyClaimed = now.claimed & ~before.claimed;
    if (now.level > before.level)
        Queue(fmt::format("НОВЫЙ УРОВЕНЬ / {}\n{} · твой опыт растёт", now.level,
                          PersonalProgress::RankName(now.level)));
    if (newlyReady) {
        const int goal = NoticeGoal(newlyReady, pinnedGoal);
        Queue(fmt::format("НАГРАДА ДОСТУПНА\n{} · {} ₽", PersonalProgress::Title(goal),
                          PersonalProgress::RewardRubles(goal)));
    }
    if (newlyClaimed)
        Queue(fmt::format("ЦЕЛЬ ЗАКРЫТА\n{} · награда получена",
                          PersonalProgress::Title(NoticeGoal(newlyClaimed, pinnedGoal))));
    if (!newlyReady && !newlyClaimed && now.level == before.level)
        AnnounceSkillGains(before.facts, now.facts);
}

void JourneyNotices::Queue(std::string text)
{
    // Makes room before adding, so the queue stays within Capacity.
    if (waiting.size() == Capacity)
        waiting.pop_front();
    waiting.push_back(std::move(text));
}

std::optional<std::string> JourneyNotices::Take()
{
    if (waiting.empty())
        return std::nullopt;
    std::string text = std::move(waiting.front());
    waiting.pop_front();
    return text;
}

void JourneyNotices::AnnounceSkillGains(const PersonalProgressFacts& before,
                                        const PersonalProgressFacts& now)
{
    std::string gains;
    int total = 0;
    int count = 0;
    for (const Skill& skill : Skills) {
        const int gain = now.*skill.points - before.*skill.points;
        // A loss is skipped and doesn't reduce the total either.
        if (gain <= 0)
            continue;
        total += gain;
        if (++count <= GainsNamed)
            gains += fmt::format("{}{} +{}", count > 1 ? " · " : "", skill.name, gain);
    }
    // Gains of 3, 2 and 1 name two skills and end in "ещё 1"; the total of 6 counts all three and
    // passes the threshold.
    if (count > GainsNamed)
        gains += fmt::format(" · ещё {}", count - GainsNamed);
    if (total >= SmallestGainTold)
        Queue("НАВЫКИ РАСТУТ\n" + gains);
}

} // namespace Zolvan
