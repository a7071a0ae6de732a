/*
 * Holds the tables of personal goals and their groups, and computes everything else from the facts
 * and the claim mask passed in, with no state of its own. A goal id is at once the index into
 * Goals, the bit in the mask and, divided by GoalsPerGroup, the index of its group. Score and
 * Level form a separate measure over all skills and jobs, which does not depend on claims.
 */
#include "game/session/progression/PersonalProgress.h"

#include "game/session/progression/PlayerSkills.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace Zolvan::PersonalProgress {
namespace {

struct Goal {
    std::string_view title;
    int target;
    int rewardRubles;
};

// Order matters: each run of three rows belongs to the group at the same place in Groups, which
// also decides whether a target means XP or jobs. Moving a row would make stored claim bits point
// at another goal.
constexpr std::array<Goal, Count> Goals{{
    {"Первые маршруты", 25, 100},
    {"Ритм улиц", 225, 300},
    {"Город в ногах", 900, 800},
    {"Надёжный исполнитель", 5, 300},
    {"Имя в городе", 20, 800},
    {"Опытный специалист", 50, 1500},
    {"Первый раунд", 25, 150},
    {"Уверенная стойка", 200, 500},
    {"Школа бокса", 600, 1200},
    {"Первый рубеж", 25, 150},
    {"Точный расчёт", 200, 500},
    {"Мастер тира", 600, 1200},
}};

struct Group {
    std::string_view name;
    std::string_view source;
    int32_t PersonalProgressFacts::*fact;
};

constexpr std::array<Group, Count / GoalsPerGroup> Groups{{
    {"Город", "Ходите пешком и тренируйтесь · опыт выносливости",
     &PersonalProgressFacts::endurance},
    {"Карьера", "Завершайте оплаченные работы и городские службы", &PersonalProgressFacts::jobs},
    {"Бокс", "Занимайтесь у груши в спортзале · опыт бокса", &PersonalProgressFacts::boxing},
    {"Тир", "Проходите учебные серии в тире · опыт стрельбы", &PersonalProgressFacts::shooting},
}};

constexpr std::array<std::string_view, 5> Ranks{"Новичок", "Свой в городе", "Специалист", "Мастер",
                                                "Легенда 407"};
// MaximumLevel / LevelsPerRank must stay a valid index into Ranks: 20 / 5 = 4 is the last of the
// five.
constexpr int LevelsPerRank = 5;
constexpr int ScorePerJob = 15;
constexpr int ScoredJobs = 100;
constexpr int SecondLevelScore = 30;

bool IsGoal(int id)
{
    return id >= 0 && id < Count;
}

bool IsGroup(int group)
{
    return group >= 0 && group < std::ssize(Groups);
}

} // namespace

bool ValidClaims(int mask)
{
    return mask >= 0 && mask <= AllClaims;
}

bool Claimed(int claims, int id)
{
    // The id is checked first, since shifting by a negative or too large count is undefined.
    return IsGoal(id) && (claims & (1 << id)) != 0;
}

std::string_view Title(int id)
{
    return IsGoal(id) ? Goals[id].title : "";
}

int Target(int id)
{
    // Value gives 0 for an unknown goal, so this unreachable target keeps Ready false.
    return IsGoal(id) ? Goals[id].target : std::numeric_limits<int32_t>::max();
}

int RewardRubles(int id)
{
    return IsGoal(id) ? Goals[id].rewardRubles : 0;
}

int Value(int id, const PersonalProgressFacts& facts)
{
    // Goal 7 is in group 7 / 3 = 2, so it reads the boxing XP.
    return IsGoal(id) ? facts.*Groups[id / GoalsPerGroup].fact : 0;
}

bool Ready(int id, const PersonalProgressFacts& facts)
{
    return Value(id, facts) >= Target(id);
}

int Suggest(int claims, const PersonalProgressFacts& facts)
{
    if (!ValidClaims(claims))
        return -1;

    // 64 bits, because the products compared below could overflow an int.
    const auto progress = [&](int id) { return int64_t{std::max(0, Value(id, facts))}; };
    int best = -1;
    for (int id = 0; id < Count; ++id) {
        if (Claimed(claims, id))
            continue;
        if (Ready(id, facts))
            return id;
        // Compares the shares progress / target by cross-multiplying, without division. At 20 of
        // 25 against 4 of 5, both products are 100, so the earlier goal stays.
        if (best < 0 || progress(id) * Target(best) > progress(best) * Target(id))
            best = id;
    }
    return best;
}

std::string_view PathName(int group)
{
    return IsGroup(group) ? Groups[group].name : "";
}

std::string_view Source(int group)
{
    return IsGroup(group) ? Groups[group].source : "";
}

int Bound(int value, int maximum)
{
    return std::clamp(value, 0, maximum);
}

int Score(const PersonalProgressFacts& facts)
{
    // Caps keep any one source from dominating: jobs add at most 1500, the four skills 2025 each
    // and the two techniques 1000 each, 11600 in all.
    int score = ScorePerJob * Bound(facts.jobs, ScoredJobs);
    for (const int xp : {facts.endurance, facts.strength, facts.communication, facts.reputation})
        score += Bound(xp, PlayerSkills::MaximumXp);
    for (const int xp : {facts.boxing, facts.shooting})
        score += Bound(xp, PlayerSkills::MaximumTechniqueXp);
    return score;
}

int Level(int score)
{
    // The inverse of Threshold: a score of 270 gives the root of 9, so level 4, and Threshold(4)
    // is 270; 269 is still level 3.
    const double steps = std::sqrt(std::max(0, score) / double{SecondLevelScore});
    return std::min(static_cast<int>(steps) + 1, MaximumLevel);
}

int Threshold(int level)
{
    return SecondLevelScore * (level - 1) * (level - 1);
}

std::string_view RankName(int level)
{
    // Levels 1 to 4 share the first rank, 12 gives index 2, and only level 20 reaches the last.
    return Ranks[Bound(level, MaximumLevel) / LevelsPerRank];
}

} // namespace Zolvan::PersonalProgress
