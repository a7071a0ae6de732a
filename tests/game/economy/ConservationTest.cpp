/*
 * Runs random but repeatable lives through the business, work exchange, bank, goal and inventory
 * rules, and checks after each step that no money or item appeared or vanished. Each step applies
 * the state and kopeks that a rule returns, and adjusts the expected totals only where value
 * enters or leaves the character's world. The audit then recomputes the totals from the state
 * itself and passes the character through JSON and validation. The exchange's server side is
 * played by the class, which turns offers into credits.
 */
#include "content/economy/Catalogs.h"
#include "engine/core/RecordJson.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/economy/inventory/Stacking.h"
#include "game/economy/living/CityLivingRules.h"
#include "game/economy/work/WorkDeals.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/session/persistence/CharacterSnapshot.h"
#include "game/shared/Money.h"

#include <gtest/gtest.h>

#include <numeric>
#include <random>

namespace Zolvan {
namespace {

/// One character and their corner of the exchange, with books kept apart from the rules: at price,
/// what they own may change only by what the world has paid them or they have paid the world.
class Life {
public:
    Life(unsigned seed, int64_t balance) : random(seed), expectedWorth(balance)
    {
        character.balance = balance;
    }

    void LiveOneStep()
    {
        // Each entry is equally likely, so listing RunBusiness twice gives it two chances in nine.
        constexpr std::array Steps{&Life::Wait, &Life::RunBusiness, &Life::RunBusiness,
                                   &Life::Post, &Life::Resolve,     &Life::Claim,
                                   &Life::Bank, &Life::ClaimGoal,   &Life::UseBag};
        (this->*Steps[Below(Steps.size())])();
    }

    // Must run after every step, because the books are compared with the state as it stands. The
    // bag is kept apart from the character, so its filled slots are copied into the snapshot
    // before that is written, read back and validated.
    void Audit() const
    {
        ASSERT_EQ(Worth(), expectedWorth);
        CharacterSnapshot saved = character;
        saved.stateSchema = 10;
        saved.items.emplace();
        int medkits = 0;
        for (int slot = 0; slot < std::ssize(bag); ++slot) {
            medkits += bag[slot].Quantity;
            if (!bag[slot].IsEmpty())
                saved.items->push_back({slot, bag[slot].ItemId, bag[slot].Quantity});
        }
        ASSERT_EQ(medkits, expectedMedkits);
        ASSERT_TRUE(RecordJson::Read<CharacterSnapshot>(RecordJson::Write(saved)).value().Valid());
    }

    int BusinessLevel() const { return character.business.owned; }

private:
    static constexpr int64_t Portion = 6'000;
    /// A batch is bought, or ordered, for less than it sells for.
    static constexpr int64_t BatchMargin = 10 * Portion - 30'000;

    // Adds up wallet, bank, till, goods at selling price, money held in open offers and credits
    // not yet claimed. Moves between these leave the sum unchanged, which is why waiting, posting,
    // claiming and banking never touch expectedWorth.
    int64_t Worth() const
    {
        const BusinessLedger& shop = character.business;
        int64_t worth = character.balance + character.living.bank + shop.till +
                        (shop.stock + (shop.cargo == 10 ? 10 : 0)) * Portion;
        for (const WorkContract& offer : board.offers)
            worth += offer.reward + WorkRoutes::SupplyCost;
        for (const WorkCredit& credit : board.credits)
            worth += credit.amount + credit.stock * Portion;
        return worth;
    }

    void Wait()
    {
        // One wait in twenty lasts 100'000 seconds, more than a day, and the others stay below 90,
        // so both long absences and short ticks are covered.
        now += Below(20) == 0 ? 100'000 : Below(90);
        character.business = BusinessEconomy::Advance(character.business, now);
    }

    void RunBusiness()
    {
        // The earlier state is kept because the books learn what happened only by comparing before
        // and after. A refused action changes none of the compared fields and so costs nothing.
        const BusinessLedger before = character.business;
        const auto deal = BusinessEconomy::Apply(before, BusinessAction(Below(5)),
                                                 {character.balance, 1 + Below(3)}, now);
        character.business = deal.state;
        character.balance += deal.kopeks;

        // Buying the shop and starting a building pay the world, so worth falls by the price:
        // 800'000 for the shop, 1'500'000 to build from level 1 and 3'500'000 from above it.
        if (before.owned == 0 && deal.state.owned == 1)
            expectedWorth -= 800'000;
        if (before.building == 0 && deal.state.building > 0)
            expectedWorth -= before.owned == 1 ? 1'500'000 : 3'500'000;
        if (before.cargo == 0 && deal.state.cargo == 10)
            expectedWorth += BatchMargin;
    }

    void Post()
    {
        const auto deal = WorkDeals::Post(board, character.business, character.balance, Below(5),
                                          50 * Below(4'400));
        character.balance += deal.kopeks;
        // The offer goes on the board only when the rule returns a mutation, and it then holds the
        // money that has just left the wallet.
        if (deal.state.mutation)
            board.offers.push_back(
                {.employer = board.actor, .reward = deal.state.mutation->amount});
    }

    /// An order is delivered or refunded; without one, a wage arrives.
    void Resolve()
    {
        WorkCredit credit{.id = std::to_string(++credits)};
        if (board.offers.empty()) {
            credit.amount = WorkRoutes::Wage(Below(12));
            expectedWorth += credit.amount;
        } else if (Below(3) == 0) {
            // A refund returns the reward and the supply cost, exactly what Worth() counted for
            // the offer, so the books need no correction.
            credit.amount = board.offers.back().reward + WorkRoutes::SupplyCost;
            board.offers.pop_back();
        } else {
            credit.stock = 10;
            // The offer's reward and its 30'000 supply cost leave, and goods worth 60'000 arrive.
            // With a reward of 5'000 worth changes by 60'000 - 35'000 = 25'000, which is the
            // margin of 30'000 less the reward.
            expectedWorth += BatchMargin - board.offers.back().reward;
            board.offers.pop_back();
        }
        board.credits.push_back(credit);
    }

    void Claim()
    {
        const auto deal = WorkDeals::Claim(board, character.business, character.balance, now);
        character.business = deal.state.ledger;
        character.balance += deal.kopeks;
        // Only credits named in the mutation are removed, so those the rule did not accept stay on
        // the board and keep counting. Their ids come from a rising counter and are therefore
        // unique.
        for (const std::string& id : deal.state.mutation.value_or(WorkMutation{}).credits)
            std::erase_if(board.credits, [&](const WorkCredit& credit) { return credit.id == id; });
    }

    void Bank()
    {
        const auto deal =
            CityLivingRules::Transfer(character.living, LivingAction(Below(6)), character.balance);
        character.living = deal.state;
        character.balance += deal.kopeks;
    }

    void ClaimGoal()
    {
        // Gives -1 to 7. Both ends lie outside the goals, and the changed-state check below keeps
        // them from reaching at(), which would throw.
        const int goal = Below(9) - 1;
        const auto deal = CityLivingRules::ClaimGoal(character.living, goal,
                                                     {true, 3, BusinessLevel()}, character.balance);
        if (deal.state.goals != character.living.goals)
            expectedWorth += CityLivingRules::GoalRubles.at(goal) * 100;
        character.living = deal.state;
        character.balance += deal.kopeks;
    }

    void UseBag()
    {
        InventorySlot& slot = bag[Below(bag.size())];
        // Gives -2 to 9, so the rule is also offered quantities it must refuse.
        const int quantity = Below(12) - 2;
        if (Below(4) > 0) {
            // Counted before the slot is changed, since taking the last item empties it. An empty
            // slot takes off nothing.
            expectedMedkits -= !slot.IsEmpty();
            slot = Stacking::TakeOne(slot);
        } else if (Stacking::Add(bag, *Items()->TryGet(1), quantity)) {
            expectedMedkits += quantity;
        }
    }

    // The limit must be above zero, as the remainder of a division by zero is undefined.
    int Below(size_t limit) { return static_cast<int>(random() % limit); }

    std::mt19937 random;
    CharacterSnapshot character;
    WorkBoard board{.actor = "me"};
    std::array<InventorySlot, NetworkInventory::Capacity> bag{};
    int64_t now = 1'800'000'000;
    int credits = 0;
    int64_t expectedWorth;
    int expectedMedkits = 0;
};

TEST(Conservation, NoKopekOrItemIsMadeOrLostAndTheCharacterAlwaysLoads)
{
    // 850'000 buys the shop and leaves 50'000, enough for one batch; 8'000'000 covers every
    // building. The last balance has only 30'000 of room, less than the smallest wage of 40'000,
    // so payments meet the ceiling.
    const int64_t balances[] = {0, 850'000, 8'000'000, Money::MaximumBalance - 30'000};
    int highestLevel = 0;
    for (unsigned seed = 0; seed < 8; ++seed) {
        Life life(seed, balances[seed % std::size(balances)]);
        for (int step = 0; step < 1'500; ++step) {
            life.LiveOneStep();
            // An assertion inside Audit() only returns from Audit(), so this wrapper is what ends
            // the test at the first bad step and names its seed.
            ASSERT_NO_FATAL_FAILURE(life.Audit()) << "seed " << seed << ", step " << step;
        }
        highestLevel = std::max(highestLevel, life.BusinessLevel());
    }
    // Shows that the random steps really reached the top level, without which the checks above
    // would have missed the dearer buildings.
    EXPECT_EQ(highestLevel, BusinessEconomy::TopLevel);
}

} // namespace
} // namespace Zolvan
