/*
 * Checks the rules for goals, bank transfers, the body, item stacks and the item catalogue at the
 * edges where they switch from accepting to refusing. The money and body rules take a state and
 * return the new state with the change to the wallet, so a refusal shows as zero kopeks. Stacking
 * changes the slots it is given, and the catalogue throws when it is faulty.
 */
#include "content/economy/Catalogs.h"
#include "game/economy/inventory/Stacking.h"
#include "game/economy/lifestyle/BodyRules.h"
#include "game/economy/living/CityLivingRules.h"
#include "game/shared/Money.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

TEST(LivingRules, EachGoalPaysOnceAndOnlyWhenReached)
{
    const CityLivingState reached{.bank = 100'000, .jobs = 1};
    const CityLivingRules::Achievements everything{true, 3, 3};
    const int64_t rewards[] = {10'000, 20'000, 30'000, 50'000, 50'000, 100'000, 100'000};
    for (int goal = 0; goal < CityLivingRules::GoalCount; ++goal) {
        EXPECT_EQ(CityLivingRules::ClaimGoal({.bank = 99'999}, goal, {}, 0).kopeks, 0);
        // With a full wallet the reward has no room. The state must then stay as it was, or the
        // goal would be used up without being paid.
        EXPECT_EQ(
            CityLivingRules::ClaimGoal(reached, goal, everything, Money::MaximumBalance).state,
            reached);
        const auto paid = CityLivingRules::ClaimGoal(reached, goal, everything, 0);
        EXPECT_EQ(paid.kopeks, rewards[goal]);
        EXPECT_EQ(CityLivingRules::ClaimGoal(paid.state, goal, everything, 0).kopeks, 0);
    }
    for (const int goal : {-1, 7, 40})
        EXPECT_EQ(CityLivingRules::ClaimGoal(reached, goal, everything, 0).kopeks, 0);
}

TEST(LivingRules, TransfersNeedTheMoneyAndTheRoom)
{
    using enum LivingAction;
    // The last column is seen from the wallet, so deposits are negative. Amounts are kopeks:
    // Deposit10000 needs 1'000'000, and 999'999 falls one short. Rows with a nearly full bank or
    // wallet have the money but not the room.
    const struct {
        int64_t bank, balance;
        LivingAction action;
        int64_t intoWallet;
    } cases[] = {
        {0, 10'000, Deposit100, -10'000},
        {0, 999'999, Deposit10000, 0},
        {Money::MaximumBalance - 1, 10'000, Deposit100, 0},
        {100'000, 0, Withdraw1000, 100'000},
        {99'999, 0, Withdraw1000, 0},
        {10'000, Money::MaximumBalance - 1, Withdraw100, 0},
    };
    for (const auto& [bank, balance, action, intoWallet] : cases) {
        const auto deal = CityLivingRules::Transfer({bank}, action, balance);
        EXPECT_EQ(deal.kopeks, intoWallet);
        // What enters the wallet must leave the bank, and a refused transfer leaves both
        // unchanged.
        EXPECT_EQ(deal.state.bank, bank - intoWallet);
    }
}

TEST(LivingRules, TheBodyStaysWithinItsLimits)
{
    // The balance equals the price exactly and is enough. Weight stops at 125'000 grams, and the
    // next meal is possible at 100 + 60 = 160, so the order at 159 is refused.
    const auto fed = BodyRules::Eat({124'900}, BodyRules::Dish::Burger, 22'000, 100);
    EXPECT_EQ(fed.kopeks, -22'000);
    EXPECT_EQ(fed.notice, "Бургер и картофель · 220 ₽. Заказ съеден.");
    EXPECT_EQ(fed.state, (BodyState{125'000, 0, 160}));
    EXPECT_EQ(BodyRules::Eat(fed.state, BodyRules::Dish::LightMeal, 22'000, 159).kopeks, 0);
    EXPECT_EQ(BodyRules::Exercised({55'050, 995}, 500, 500), (BodyState{55'000, 1'000}));

    EXPECT_TRUE(BodyRules::Valid({}));
    for (const BodyState broken : {BodyState{0, 1}, {75'000, 1'001}, {75'000, 0, -1}})
        EXPECT_FALSE(BodyRules::Valid(broken));

    // A drink adds 90 seconds from now or from the current sober time, whichever is later, up to
    // 270 ahead. From 360 at time 100 that would be 450, so it is held at 370.
    EXPECT_EQ(BodyRules::SoberAtAfterDrink(0, 100), 190);
    EXPECT_EQ(BodyRules::SoberAtAfterDrink(360, 100), 370);
    // Each started 90 seconds counts as one level: 90 left gives 1, and 91 gives 2.
    EXPECT_EQ(BodyRules::Intoxication(190, 100), 1);
    EXPECT_EQ(BodyRules::Intoxication(191, 100), 2);
    EXPECT_EQ(BodyRules::Intoxication(0, 100), 0);
}

TEST(ItemRules, StacksAreToppedUpBeforeEmptySlotsAllOrNothing)
{
    using Slots = std::vector<InventorySlot>;
    const Slots before{{}, {1, 4}, {3, 1}, {}};
    const struct {
        int quantity;
        Slots after;
    } cases[] = {
        {1, {{}, {1, 5}, {3, 1}, {}}},
        {7, {{1, 5}, {1, 5}, {3, 1}, {1, 1}}},
        {11, {{1, 5}, {1, 5}, {3, 1}, {1, 5}}},
        {12, before},
        {0, before},
        {-1, before},
    };
    for (const auto& [quantity, after] : cases) {
        Slots slots = before;
        EXPECT_EQ(Stacking::Add(slots, *Items()->TryGet(1), quantity), after != before);
        EXPECT_EQ(slots, after) << quantity;
    }
}

TEST(ItemRules, AFaultyCatalogIsRefused)
{
    // The real catalogue must pass first; otherwise the refusals below would prove nothing about
    // the single faults.
    EXPECT_NO_THROW(Items()->ValidateCatalog());
    const std::function<void(std::vector<ItemDefinition>&)> faults[] = {
        [](auto& items) { items.clear(); },
        [](auto& items) { items[1].technicalName = "MedKit"; },
        [](auto& items) { items[1].id = 1; },
        [](auto& items) { items[0].icon = nullptr; },
        [](auto& items) { items[0].healing = 0; },
        [](auto& items) { items[2].maximumStack = 2; },
    };
    for (const auto& spoil : faults) {
        // Each fault is put into a fresh copy, so it is tested alone and the shared catalogue
        // stays intact.
        ItemCatalog catalog = *Items();
        spoil(catalog.items);
        EXPECT_THROW(catalog.ValidateCatalog(), std::logic_error);
    }
}

} // namespace
} // namespace Zolvan
