/*
 * Runs a player's order between two sides of the exchange. The host pays for an order, sees it
 * accepted, may not withdraw it any more and in the end claims the goods. The worker delivers that
 * order for its wage and then does a city contract, while a later process checks that pay, career
 * and cooldown were kept. The two sides meet through the server's board and the number of players,
 * so the host's waits must match the worker's steps in order.
 */
#include "engine/core/Environment.h"
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/progression/NetworkProgression.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/exchange/ExchangeScenario.h"

namespace Zolvan {
namespace {

// Kopeks.
constexpr int64_t EmployerFunds = 1'000'000;
// What the worker gets for the order, out of the 50'000 that leave the employer's wallet on
// posting.
constexpr int64_t OrderWage = 20'000;
// EmployerFunds less 50'000, which covers both the wage and the supplies. The value must stay the
// same after the delivery, as everything was paid in advance.
constexpr int64_t FundsAfterPosting = 950'000;
// The whole wallet after both jobs: 20'000 for the order and 60'000 for the side job.
constexpr int64_t Earnings = 80'000;

constexpr int Portions = 10;
// A kind of work that is used here as a job number, as in the other requests of this scenario.
constexpr int SideJob = WorkRoutes::Technician;
constexpr double TraceSeconds = 5;

/// The host hires a courier. The client delivers that order and a city contract, and finds its pay,
/// its career and its cooldown again when it returns.
class PlayerOrderScenario final : public ExchangeScenario {
    Routine Scenario() override
    {
        if (Hosts()) {
            // Started without waiting for it, so it reports alongside the host's steps. It has no
            // end of its own.
            Run(Trace());
            co_await Publish();
            co_await ReceiveGoods();
            co_await AwaitPlayers(1, "WORKER_DISCONNECT", 160);
            co_await AwaitPlayers(2, "WORKER_RECONNECT", 100);
            co_await AwaitPlayers(1, "FINAL_DISCONNECT", 50);
            co_await Leave(1);
            // The host leaves here, so the worker's steps below are never run in its process.
            co_return;
        }
        if (role == Role::Returning) {
            CheckRestored();
        } else {
            co_await AcceptOrder();
            co_await DeliverOrder();
            co_await DoSideJob();
        }
        co_await Seconds(3);
        co_await Leave(2);
    }

    // The employer

    Routine Publish()
    {
        // The later sums hold just for an employer that starts with one business and exactly these
        // funds.
        Check(Business().State().owned == 1 && Balance() == EmployerFunds, "EMPLOYER_FIXTURE");
        hud->OpenWork();
        co_await Granted([this] { Click(hud->WorkView(), "Нанять"); },
                         [this] { return OffersOf(Business().WorkIdentity()).size() == 1; },
                         "FUNDED_ORDER_PUBLISHED");
        Check(Balance() == FundsAfterPosting, "RESERVED_PAY_AND_SUPPLIES");
        co_await BoardShot("work-employer");
    }

    Routine ReceiveGoods()
    {
        Announce("WORK_HOST_READY");
        co_await AwaitPlayers(2, "WORKER_JOIN", 140);
        // Both stages count, because the worker may have picked the goods up before the host looks
        // again.
        const auto taken = [this] {
            return std::ranges::any_of(OffersOf(Business().WorkIdentity()), [](const auto& offer) {
                return offer.IsAccepted() || offer.IsPicked();
            });
        };
        co_await Until(taken, "WORKER_ACCEPTED", 80);
        // The host tries to withdraw an order that is already taken. Neither its money may come
        // back nor a credit appear.
        co_await Refused(Ask("cancel", Board().offers.front().id), NotConfirmed, 2);
        Check(Balance() == FundsAfterPosting && Board().credits.empty(),
              "EMPLOYER_CANNOT_REVOKE_ACCEPTED_ORDER");

        co_await Until(
            [this] {
                // Looks for a credit with exactly this many portions, which appears once the
                // worker has delivered.
                return std::ranges::count(Board().credits, Portions, &WorkCredit::stock) > 0;
            },
            "OFFLINE_SAFE_DELIVERY_READY", 160);
        co_await Until([this] { return ExchangeIdle(); }, "CLAIM_READY");
        co_await Granted(
            Ask("claim"), [this] { return Business().State().stock > 0; },
            "STOCK_CLAIMED_ATOMICALLY");
        // The stock arrives in full while the wallet stays as it was, so the worker's wage has not
        // gone to the employer.
        Check(Business().State().stock == Portions && Balance() == FundsAfterPosting,
              "EMPLOYER_RECEIVES_GOODS_NOT_WORKER_WAGES");
    }

    /// Shows how far the server thinks each worker has come.
    Routine Trace()
    {
        while (true) {
            for (const Ref<NetworkPlayer>& worker : Players()) {
                const auto& business = worker->Require<NetworkBusiness>();
                // Players without a contract give null here and are passed over.
                if (const WorkContract* work = business.ActiveWork())
                    Mark(fmt::format("TRACE {} position={} distance={} available={}", work->status,
                                     worker->Position(), business.WorkDistance(),
                                     Text::Flag(business.WorkAvailable(work->job))));
            }
            co_await RealSeconds(TraceSeconds);
        }
    }

    // The worker

    Routine AcceptOrder()
    {
        Check(Balance() == 0, "WORKER_STARTS_WITHOUT_MONEY");
        // The worker owns no business, so it may not post. The request must cost nothing and leave
        // the exchange free.
        co_await Refused(Ask("post"), "Нужен свой бизнес");
        Check(Balance() == 0 && !Business().WorkBusy(), "NON_OWNER_CANNOT_POST");

        const auto offers = OffersOf(Environment::Get("ZOLVAN_WORK_EMPLOYER").value_or(""));
        // The size is tested first, so front is not reached when the list is empty.
        CheckQuietly(offers.size() == 1 && offers.front().IsOpen(), "ONE_OPEN_OFFER_OF_EMPLOYER");
        // The id is copied for the comparison below, which shows that the refused second contract
        // did not replace the first.
        const std::string order = offers.front().id;
        co_await Granted(
            Ask("accept", order), [this] { return HasContract(); }, "ACCEPT_PLAYER_ORDER");
        co_await Refused(AskForCityContract(SideJob), "завершите текущий контракт");
        Check(Contract().id == order, "ONE_ACTIVE_CONTRACT");
    }

    Routine DeliverOrder()
    {
        co_await PickUp(WorkRoutes::Courier, "PICKUP_CONFIRMED");
        // Travel jumps to the destination without walking there. After four seconds the goods must
        // still be in hand and unpaid.
        co_await Travel(WorkRoutes::Destination(WorkRoutes::Courier));
        co_await Seconds(4);
        Check(Contract().IsPicked() && Balance() == 0, "TELEPORT_IS_NOT_DELIVERY");

        // Goes back to the pickup, so that the walk covers the whole way and can count as a
        // delivery.
        co_await Travel(WorkRoutes::Pickup(WorkRoutes::Courier));
        co_await WalkDelivery();
        co_await UntilDelivered("PLAYER_CONTRACT_COMPLETE", 45);
        co_await Claim(OrderWage, "WAGE_SAVED");
        co_await Seconds(0.8);
        co_await Refused(Ask("claim"), NothingToClaim);
        Check(Balance() == OrderWage, "NO_REPEAT_WAGE");
    }

    Routine DoSideJob()
    {
        // These two are tried while no contract is active. Otherwise the refusal would be about
        // the current contract and not about the role or the car.
        co_await Refused(AskForCityContract(WorkRoutes::Raid), NeedsRole);
        Check(!HasContract(), "BANDIT_ROLE_REQUIRED");
        co_await Refused(AskForCityContract(WorkRoutes::Cargo), NeedsCar);
        Check(!HasContract(), "DRIVER_REQUIRES_CAR");

        co_await Granted(
            AskForCityContract(SideJob), [this] { return Holds(SideJob); },
            "TECHNICIAN_SIDE_QUEST");
        co_await BoardShot("work-worker");
        co_await PickUp(SideJob, "TECHNICIAN_KIT");
        co_await WalkDelivery();
        co_await UntilDelivered("REPAIR_HOLD_COMPLETES", 45);
        // Claim compares the whole wallet, so the sum includes the wage of the order before it.
        co_await Claim(Earnings, "TECHNICIAN_PAY_SAVED");
        co_await Seconds(0.8);

        // The worker is free again and a courier needs neither car nor role, so what stands in the
        // way is the cooldown after the side job.
        co_await Refused(AskForCityContract(WorkRoutes::Courier), NotConfirmed, 2);
        Check(!HasContract(), "NPC_COOLDOWN_ENFORCED");
    }

    void CheckRestored()
    {
        // This process has done no work itself, so what it finds here must have been stored by the
        // server.
        Check(Balance() == Earnings, "EARNINGS_PERSIST_AFTER_RECONNECT");
        Check(!HasContract() && Board().credits.empty(), "NO_DUPLICATE_CREDITS_AFTER_RECONNECT");
        // The two jobs are the player's order and the side job.
        Check(Progress().Skills().communication == 20 && Own<NetworkCityLiving>().State().jobs == 2,
              "CAREER_PROGRESS_PERSISTED");
        // The cooldown is a moment in Unix time, so it goes on running while the worker is away.
        // The worker must return before it is over.
        Check(Clock::UnixSeconds() < Board().npcAvailableAt, "NPC_COOLDOWN_PERSISTED");
    }

    std::vector<WorkContract> OffersOf(const std::string& employer) const
    {
        // Works on a copy, so that dropping the offers of other employers leaves the board as it
        // is.
        std::vector<WorkContract> offers = Board().offers;
        std::erase_if(offers,
                      [&](const WorkContract& offer) { return offer.employer != employer; });
        return offers;
    }
};

} // namespace

WorkSmokeTest& WorkScenarios::AddPlayerOrder(SceneObject& object)
{
    return object.Add<PlayerOrderScenario>();
}

} // namespace Zolvan
