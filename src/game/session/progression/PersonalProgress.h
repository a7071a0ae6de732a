#pragma once

#include <cstdint>
#include <string_view>

namespace Zolvan {

/// What the personal path is measured by: experience points, and completed jobs.
struct PersonalProgressFacts {
    int32_t endurance = 0;
    int32_t strength = 0;
    int32_t communication = 0;
    int32_t reputation = 0;
    int32_t boxing = 0;
    int32_t shooting = 0;
    int32_t jobs = 0;

    bool operator==(const PersonalProgressFacts&) const = default;
};

/// The personal path: twelve goals in four groups, and a level over all skills. An unknown goal
/// or group has no text and no reward, and is never reached.
namespace PersonalProgress {

inline constexpr int Count = 12;
inline constexpr int GoalsPerGroup = 3;
inline constexpr int AllClaims = (1 << Count) - 1;
inline constexpr int MaximumLevel = 20;

bool ValidClaims(int mask);
bool Claimed(int claims, int id);

std::string_view Title(int id);
int Target(int id);
int RewardRubles(int id);
/// The fact that the goal measures.
int Value(int id, const PersonalProgressFacts& facts);
bool Ready(int id, const PersonalProgressFacts& facts);
/// The first unclaimed goal that is ready, else the one nearest its target; -1 when none is left.
int Suggest(int claims, const PersonalProgressFacts& facts);

std::string_view PathName(int group);
/// How to advance in a group.
std::string_view Source(int group);

int Bound(int value, int maximum);
int Score(const PersonalProgressFacts& facts);
int Level(int score);
/// The score at which a level begins.
int Threshold(int level);
std::string_view RankName(int level);

} // namespace PersonalProgress
} // namespace Zolvan
