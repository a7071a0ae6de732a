#pragma once

#include "game/economy/Deal.h"
#include "game/economy/living/CityLivingState.h"
#include "game/economy/living/LivingAction.h"

#include <array>
#include <string>

/// Savings, rank and life goals.
namespace Zolvan::CityLivingRules {

constexpr int MaximumJobs = 100'000;
constexpr int GoalCount = 7;

extern const std::array<std::string, GoalCount> GoalNames;
constexpr std::array<int, GoalCount> GoalRubles = {100, 200, 300, 500, 500, 1'000, 1'000};
constexpr int64_t ZooWage = 40'000; ///< Kopeks.

/// What the goals ask of a character beyond the living state itself.
struct Achievements {
    bool created = false;
    int homeTier = 0;
    int businessLevel = 0;
};

bool Valid(const CityLivingState& state);
int Rank(int jobs);
bool GoalReady(int goal, const CityLivingState& state, Achievements achievements);

/// Kopeks. `action` is one of the six deposits and withdrawals, here and below.
int64_t TransferAmount(LivingAction action);
Deal<CityLivingState> Transfer(CityLivingState state, LivingAction action, int64_t balance);
Deal<CityLivingState> ClaimGoal(CityLivingState state, int goal, Achievements achievements,
                                int64_t balance);

} // namespace Zolvan::CityLivingRules
