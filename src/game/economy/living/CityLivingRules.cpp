#include "game/economy/living/CityLivingRules.h"

#include "game/shared/Money.h"
#include "game/shared/StoredTime.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zolvan::CityLivingRules {
namespace {

constexpr int JobsPerRank = 5;
constexpr int TopRank = 20;
constexpr int64_t SavingsGoal = 100'000;
constexpr std::array<int64_t, 3> TransferAmounts = {10'000, 100'000, 1'000'000};

} // namespace

const std::array<std::string, GoalCount> GoalNames = {
    "Создать героя",
    "Выполнить городскую работу",
    fmt::format("Накопить в банке {} ₽", Money::Spelled(SavingsGoal)),
    "Купить жильё",
    "Открыть бизнес",
    "Улучшить жильё до премиум",
    "Построить городское кафе"};

bool Valid(const CityLivingState& state)
{
    return state.bank >= 0 && state.bank <= Money::MaximumBalance && state.jobs >= 0 &&
           state.jobs <= MaximumJobs && state.goals >= 0 && state.goals < 1 << GoalCount &&
           ValidStoredTime(state.zooAvailableAt);
}

int Rank(int jobs)
{
    return std::min(TopRank, jobs / JobsPerRank + 1);
}

bool GoalReady(int goal, const CityLivingState& state, Achievements achievements)
{
    const std::array<bool, GoalCount> ready = {
        achievements.created,           state.jobs > 0,
        state.bank >= SavingsGoal,      achievements.homeTier > 0,
        achievements.businessLevel > 0, achievements.homeTier == 3,
        achievements.businessLevel == 3};
    return goal >= 0 && goal < GoalCount && ready[goal];
}

int64_t TransferAmount(LivingAction action)
{
    return TransferAmounts[static_cast<size_t>(action) % TransferAmounts.size()];
}

Deal<CityLivingState> Transfer(CityLivingState state, LivingAction action, int64_t balance)
{
    const int64_t amount = TransferAmount(action);
    const bool withdrawing = action >= LivingAction::Withdraw100;
    if (withdrawing && !(Money::CanSpend(state.bank, amount) && Money::CanCredit(balance, amount)))
        return {state, "Недостаточно накоплений или достигнут лимит наличных."};
    if (!withdrawing && !(Money::CanSpend(balance, amount) && Money::CanCredit(state.bank, amount)))
        return {state, "Недостаточно наличных или достигнут лимит счёта."};

    const int64_t intoWallet = withdrawing ? amount : -amount;
    state.bank -= intoWallet;
    return {state, fmt::format("Операция выполнена. Накопления: {} ₽.", Money::Rubles(state.bank)),
            intoWallet};
}

Deal<CityLivingState> ClaimGoal(CityLivingState state, int goal, Achievements achievements,
                                int64_t balance)
{
    if (!GoalReady(goal, state, achievements) || state.goals & 1 << goal)
        return {state, "Цель ещё не выполнена или награда уже получена."};
    const int64_t reward = GoalRubles[goal] * Money::KopeksPerRuble;
    if (!Money::CanCredit(balance, reward))
        return {state};

    state.goals |= 1 << goal;
    return {state, fmt::format("Цель выполнена: +{} ₽.", GoalRubles[goal]), reward};
}

} // namespace Zolvan::CityLivingRules
