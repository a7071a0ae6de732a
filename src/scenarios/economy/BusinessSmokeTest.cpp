/*
 * Checks the arithmetic of a small business first without a world, then through real requests to
 * the server. Script plays either the saved state in mode "reload" or the chain Buy, Supply and
 * Sell, in which a step starts from the balance the last one left: 870'000, 70'000, 40'000, 46'000
 * and finally 16'000. The reload expects exactly what Sell leaves behind, so it has to follow such
 * a run on the same account. Requests meant to fail go through Attempt, while ClickUntil and
 * RequestUntil wait for an effect.
 */
#include "engine/core/Text.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "hud/journal/QuestJournal.h"
#include "scenarios/economy/EconomySteps.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

constexpr Vec3 Shop = NetworkBusiness::Shop;
constexpr Vec3 Warehouse = NetworkBusiness::Warehouse;
/// A little longer than the server's own gate.
constexpr double GateSeconds = 0.8;
// The limit for a request that should succeed; a refusal is given GateSeconds.
constexpr double AnswerSeconds = 10;

/// The coffee point from its purchase to a restart of the server, with every refusal on the way.
class BusinessSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = {.path = "business-{}.png",
                .phoneFile = "business-{}.png",
                .leadSeconds = 0.4,
                .settleSeconds = 0.7};
        travel = NamedTravel(30, 1, 2);
        travel.offset = {0.7, 0, 0};
        // Needs neither a connection nor a player, so a mistake in the rules shows up before the
        // world is loaded.
        CheckRules();
        if (mode != "android")
            Press("HostButton");
        co_await EnterWorld("AUTHENTICATED", 90);
        co_await Seconds(2);
        business = player->Get<NetworkBusiness>();
        Check(business, "BUSINESS_COMPONENT");
        Daylight();

        if (mode == "reload") {
            co_await Reload();
        } else {
            co_await Buy();
            co_await Supply();
            co_await Sell();
        }
        co_await Seconds(3);
    }

    void CheckRules()
    {
        using BusinessEconomy::Advance;
        // In these ledgers the second value is the stock, the fifth the till and the last the time
        // of the next sale.
        const BusinessLedger stocked{1, 10, 0, 0, 0, 100};
        Check(Advance(stocked, 99).stock == 10, "NO_EARLY_SALE");
        // A sale is due at exactly 100: the stock falls from 10 to 9, the till gains 6'000 and the
        // next sale moves to 160, which is 60 later.
        const BusinessLedger first = Advance(stocked, 100);
        Check(first == BusinessLedger{1, 9, 0, 0, 6'000, 160}, "FIRST_DUE_SALE");
        Check(Advance(first, 100).till == 6'000, "SAME_TIME_NO_DUPLICATION");
        // By 100'000 there would have been time for 1,666 sales, but ten items give ten sales and
        // 60'000. The time of the next sale becomes 0 once nothing is left.
        const BusinessLedger soldOut = Advance(stocked, 100'000);
        Check(soldOut == BusinessLedger{1, 0, 0, 0, 60'000, 0}, "OFFLINE_LIMITED_BY_STOCK");
        Check(Advance(soldOut, 200'000).till == 60'000, "EMPTY_STOCK_NO_INCOME");
        // The till has room for one more sale of 6'000 below 6'000'000. The other nine items stay
        // in stock, and the next sale is set to 60 after now, not after the old due time.
        Check(Advance({1, 10, 0, 0, 5'994'000, 100}, 100'000) ==
                  BusinessLedger{1, 9, 0, 0, 6'000'000, 100'060},
              "CASH_CAP_PRESERVES_UNSOLD_STOCK");
        Check(Advance(first, 1).stock == 9, "CLOCK_ROLLBACK_NO_SALE");
        // Goods on the way count against the room in the shop: 25 in stock with a batch of 10
        // still to come is not a valid ledger.
        Check(!BusinessEconomy::Valid({1, 25, 10, 0, 5'994'000, 100}), "CARGO_CAPACITY_RESERVED");
    }

    Routine Buy()
    {
        Check(State().owned == 0, "NEW_ACCOUNT_NO_BUSINESS");
        // The menu opens away from the shop, but its button is disabled there. The same purchase
        // is then requested without the button, to see the server refuse it too.
        hud->OpenBusiness();
        Check(hud->BusinessOpen() && player->ModalOpen() && !hud->BusinessBuyButton()->interactable,
              "REMOTE_MENU_PURCHASE_DISABLED");
        co_await Shot("menu");
        hud->Close();
        const int64_t starting = Balance();
        co_await Attempt(BusinessAction::Buy);
        Check(State().owned == 0 && Balance() == starting, "REMOTE_PURCHASE_REJECTED");

        co_await Travel(Shop, "SHOP_REACHABLE");
        co_await Attempt(BusinessAction::Collect);
        Check(Balance() == starting, "NONOWNER_COLLECTION_REJECTED");
        // A host starts with nothing, so it can try the purchase without money before it is given
        // the funds. In other modes the account must already hold 870'000, which the checks below
        // expect.
        if (mode == "host") {
            co_await Attempt(BusinessAction::Buy);
            Check(State().owned == 0 && Balance() == 0, "INSUFFICIENT_FUNDS_REJECTED");
            Check(Own<NetworkWallet>().CreditOnServer(870'000), "FRESH_TEST_ACCOUNT_FUNDED");
        }
        co_await FramedShot("shop", Shop + Vec3{5, 2.7, 5}, Shop + Vec3{-1, 1, 0});

        hud->OpenBusiness();
        Check(hud->BusinessBuyButton()->interactable, "PURCHASE_AT_COUNTER");
        // The first click just asks for confirmation, so neither the money nor the ownership may
        // change yet.
        hud->BusinessBuyButton()->Click();
        co_await Seconds(0.3);
        Check(Balance() == 870'000 && State().owned == 0, "PURCHASE_CONFIRMATION");
        co_await ClickUntil(
            hud->BusinessBuyButton(), [this] { return State().owned == 1; }, "BUSINESS_PURCHASED");
        // The price is 800'000: 870'000 less 70'000.
        Check(Balance() == 70'000, "EXACT_PURCHASE_DEBIT");
        hud->Close();
        // Lets the server's gate pass, so that the repeated purchase is refused for being a repeat
        // and not for coming too soon.
        co_await Seconds(GateSeconds);
        co_await Attempt(BusinessAction::Buy);
        Check(Balance() == 70'000, "REPEATED_PURCHASE_NO_DEBIT");
    }

    Routine Supply()
    {
        // The player is still at the shop, and supplies are sold at the warehouse.
        co_await Attempt(BusinessAction::Supply);
        Check(!business->HasCargo() && Balance() == 70'000, "SUPPLY_WRONG_LOCATION_REJECTED");

        co_await Travel(Warehouse, "WAREHOUSE_REACHABLE");
        hud->OpenBusiness();
        Check(hud->BusinessSupplyButton()->interactable, "WAREHOUSE_PURCHASE_ENABLED");
        co_await ClickUntil(
            hud->BusinessSupplyButton(), [this] { return business->HasCargo(); },
            "SUPPLY_PICKED_UP");
        // A batch of 10 costs 30'000, which takes the balance from 70'000 to 40'000.
        Check(Balance() == 40'000 && State().cargo == 10, "EXACT_SUPPLY_DEBIT");
        co_await Shot("cargo");
        hud->Close();
        // Looks for the Russian word for goods in the title of the tracked entry.
        Check(Text::Contains(Own<QuestJournal>().TrackedTitle(), "товар"), "CARGO_MAP_MARKER");
        co_await Seconds(GateSeconds);
        co_await Attempt(BusinessAction::Supply);
        Check(Balance() == 40'000 && State().cargo == 10, "DUPLICATE_SUPPLY_REJECTED");
        co_await Attempt(BusinessAction::Deliver);
        Check(business->HasCargo() && State().stock == 0, "DELIVERY_WRONG_LOCATION_REJECTED");

        co_await Travel(Shop, "DELIVERY_COUNTER_REACHABLE");
        // Read before unloading, so that the reward of 10 points can be checked as paid once, both
        // now and after the second attempt.
        const int rewarded = Communication() + 10;
        hud->OpenBusiness();
        co_await ClickUntil(
            hud->BusinessDeliverButton(),
            [this] { return !business->HasCargo() && State().stock == 10; }, "SUPPLY_UNLOADED");
        hud->Close();
        Check(Communication() == rewarded, "DELIVERY_SOCIAL_XP");
        co_await Seconds(GateSeconds);
        co_await Attempt(BusinessAction::Deliver);
        Check(State().stock == 10 && Communication() == rewarded, "DUPLICATE_DELIVERY_NO_REWARD");
    }

    /// Leaves a paid batch in transit for the reload.
    Routine Sell()
    {
        Check(State().till == 0, "NO_INSTANT_REVENUE");
        // Sales are 60 s apart, so 75 s covers the first one with some room, yet ends before a
        // second could follow it.
        co_await Until([this] { return State().till > 0; }, "REAL_SERVER_MINUTE_SALE", 75);
        Check(State().stock == 9 && State().till == 6'000, "STOCK_CONVERTED_TO_CASH");
        hud->OpenBusiness();
        co_await Shot("revenue");
        // Collecting has to finish before the next sale, a minute after the first; a second 6'000
        // would spoil the exact sums that follow.
        co_await ClickUntil(
            hud->BusinessCollectButton(), [this] { return State().till == 0; },
            "REVENUE_COLLECTED");
        Check(Balance() == 46'000, "EXACT_REVENUE_CREDIT");
        hud->Close();
        co_await Seconds(GateSeconds);
        co_await Attempt(BusinessAction::Collect);
        Check(Balance() == 46'000, "EMPTY_CASH_NO_REPEAT_PAYMENT");

        co_await Travel(Warehouse, "SECOND_SUPPLY_TRIP");
        co_await RequestUntil([this] { business->Request(BusinessAction::Supply); },
                              [this] { return business->HasCargo(); }, "SECOND_CARGO_PENDING",
                              AnswerSeconds);
        // One more batch at 30'000 takes 46'000 to 16'000. The exact sum shows that the batch was
        // charged once.
        Check(Balance() == 16'000, "PENDING_CARGO_PAID_ONCE");
    }

    Routine Reload()
    {
        // A copy, because the live ledger can change between the two checks.
        const BusinessLedger loaded = State();
        Check(loaded.owned == 1 && loaded.cargo == 10 && Balance() == 16'000,
              "OWNERSHIP_CARGO_BALANCE_RELOADED");
        // Sell left 9 items and an empty till, so the till must hold 6'000 for each item gone
        // since: with 6 left, 18'000. At least one sale must have happened.
        Check(loaded.stock < 9 && loaded.till == (9 - loaded.stock) * 6'000,
              "REAL_OFFLINE_SALES_RECONCILED");

        co_await Travel(Shop, "RETURN_TO_SHOP");
        hud->OpenBusiness();
        co_await Shot("reloaded");
        co_await ClickUntil(
            hud->BusinessDeliverButton(), [this] { return !business->HasCargo(); },
            "SAVED_CARGO_DELIVERED");

        // Taken after the unloading and before any collection, as the starting point for the
        // payout below.
        const BusinessLedger delivered = State();
        const int64_t balance = Balance();
        // Sent straight after the delivery, inside the server's gate, so this collection must
        // bring nothing.
        business->Request(BusinessAction::Collect);
        co_await Seconds(GateSeconds);
        Check(Balance() == balance, "RATE_LIMIT_NO_SECOND_ACTION");
        co_await RequestUntil([this] { business->Request(BusinessAction::Collect); },
                              [this] { return State().till == 0; }, "OFFLINE_REVENUE_COLLECTED",
                              AnswerSeconds);
        // Sales can go on between the copy and the payout. If the copy shows 16 items and 18'000,
        // and 15 items remain after collecting, the payout must be 24'000.
        const int soldSince = delivered.stock - State().stock;
        Check(Balance() == balance + delivered.till + soldSince * 6'000, "EXACT_OFFLINE_PAYOUT");
        hud->Close();
    }

    /// Sends a request that the server should refuse, and waits for the refusal.
    Routine Attempt(BusinessAction action)
    {
        // Judges nothing itself: the caller compares the balance or the ledger afterwards.
        co_await WhenWorkIsFree([this, action] { business->Request(action); });
        co_await AwaitRefusal(GateSeconds, NewNotice(business));
    }

    Routine ClickUntil(Ref<UiButton> button, Condition effect, std::string label)
    {
        return RequestUntil([button] { button->Click(); }, std::move(effect), std::move(label),
                            AnswerSeconds);
    }

    // Refers to the live ledger. Code that compares before and after has to copy it first.
    const BusinessLedger& State() const { return business->State(); }
    int Communication() const { return Own<NetworkProgression>().Skills().communication; }

    // Set by Script once the player exists; State can't be used before that, which is why
    // CheckRules works on ledgers of its own.
    Ref<NetworkBusiness> business;
};

const bool registered = SmokeRegistry::Add<BusinessSmokeTest>({.flag = "-zolvan-business-smoke",
                                                               .objectName = "BusinessSmoke",
                                                               .word = "BUSINESS",
                                                               .deadline = 240});

} // namespace
} // namespace Zolvan
