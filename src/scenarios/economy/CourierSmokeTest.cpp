/*
 * Exercises the wallet and the courier job from two game instances, one hosting and one joining as
 * a client. Host() first tries the rules directly on the server alone, then WatchClient() follows
 * the client through a delivery, a disconnect in mid-order and a return. The two sides share no
 * script: they keep step only through player counts, job states and balances, so a change to the
 * order of steps in Client() needs a matching one in WatchClient(). Balances are compared as exact
 * totals, so each phase must leave the wallet as the next expects it.
 */
#include "engine/core/CommandLine.h"
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "engine/net/NetworkTransform.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/session/player/NetworkWallet.h"
#include "hud/views/CourierHud.h"
#include "hud/views/InventoryView.h"
#include "scenarios/economy/BagSmokeTest.h"

#include <limits>

namespace Zolvan {
namespace {

constexpr const char* PreviewFlag = "-zolvan-courier-preview";
constexpr int Parcel = NetworkCourierJob::ParcelId;
// The wallet's upper limit as the checks use it: an empty wallet accepts exactly this much, and
// then refuses even 1 more.
constexpr int64_t Cap = 9'000'000'000'000'000;
constexpr Vec3 North{0, 0, 1.7};
/// A little longer than the job's own gate.
constexpr double GateSeconds = 0.4;

// Lists slot indexes in ascending order and is empty when no parcel is held. Its size counts
// occupied slots, not the amounts in them.
std::vector<int> ParcelSlots(const NetworkInventory& bag)
{
    std::vector<int> found;
    for (int slot = 0; slot < bag.SlotCount(); ++slot) {
        if (bag.GetSlot(slot).ItemId == Parcel)
            found.push_back(slot);
    }
    return found;
}

/// Money, the courier job and its parcel, as a player and as a misbehaving client meet them.
class CourierSmokeTest final : public BagSmokeTest {
    // The preview flag takes precedence over the mode, and any mode other than "host" plays the
    // client.
    Routine Script() override
    {
        if (CommandLine::Has(PreviewFlag))
            return Preview();
        return mode == "host" ? Host() : Client();
    }

    Routine Host()
    {
        co_await JoinAndBind(ui->hostButton, 1);
        CheckWalletRules();
        // Parcels enter a bag only together with an order id, so a plain add must fail.
        Check(!inventory->TryAddOnServer(Parcel, 1), "NO_ORDINARY_PARCEL_GRANT");
        co_await CheckFullBag();

        co_await Approach(route->pickup);
        // Tried at the pickup itself, so distance cannot be the reason for the refusal.
        Check(!job->TryCollectOnServer(*route->pickup), "NO_PARCEL_WITHOUT_JOB");
        co_await Begin();
        const uint64_t firstOrder = job->OrderId();
        // Waits out the job's gate, so the refusal below comes from the order already running and
        // not from asking too soon.
        co_await Seconds(GateSeconds);
        Check(!job->TryStartOnServer(*route->terminal) && job->OrderId() == firstOrder,
              "NO_SECOND_ORDER");

        co_await Collect();
        Check(job->DestinationId() >= 1 && job->DestinationId() <= 3 && Parcels() == 1,
              "VALID_DESTINATION_AND_SINGLE_PARCEL");
        co_await Seconds(GateSeconds);
        Check(!job->TryCollectOnServer(*route->pickup) && Parcels() == 1, "NO_REPEAT_ISSUE");
        // Leaves health at 50, so that a parcel wrongly used as a medkit would show up as healing.
        health->ApplyDamageOnServer(50);
        co_await RefusedUse(ParcelSlots(*inventory).at(0), GateSeconds);
        Check(health->CurrentHealth() == 50 && Parcels() == 1, "PARCEL_NOT_MEDKIT");

        co_await CheckWrongPoint();
        co_await CheckRefusedDeliveries(firstOrder);
        co_await Deliver(50'000);
        Check(Parcels() == 0, "DELIVERY_REMOVES_PARCEL");

        co_await Begin();
        Check(job->OrderId() != firstOrder, "NEW_ORDER_UNIQUE");
        co_await Collect();
        co_await Seconds(GateSeconds);
        // Cancelled with the parcel in hand: the parcel must go, and the 50'000 from the first
        // delivery must stay as it is.
        job->RequestCancel();
        co_await UntilState(job, CourierState::None);
        Check(Balance() == 50'000 && Parcels() == 0, "CANCEL_REMOVES_PARCEL_NO_REWARD");

        co_await CheckUnconscious();
        Mark("HOST_READY");
        co_await WatchClient();
        co_await PressDisconnect();
    }

    // Starts and ends with an empty wallet, which the later exact totals depend on.
    void CheckWalletRules()
    {
        Check(Balance() == 0, "INITIAL_ZERO");
        Check(!wallet->CreditOnServer(-1) && !wallet->CreditOnServer(0) &&
                  !wallet->SpendOnServer(1),
              "REJECT_INVALID_MONEY");
        // The order inside this condition matters, as each call acts on the wallet. The maximum is
        // refused while the balance is zero, then Cap fits, then one more unit is refused.
        Check(!wallet->CreditOnServer(std::numeric_limits<int64_t>::max()) &&
                  wallet->CreditOnServer(Cap) && !wallet->CreditOnServer(1) && Balance() == Cap,
              "MONEY_OVERFLOW_GUARD");
        Check(!wallet->SpendOnServer(-1) && wallet->SpendOnServer(Cap) && Balance() == 0,
              "SERVER_SPEND");
    }

    // Uses a temporary second player, so the host's own bag and job stay untouched. The 60 medkits
    // leave no room for a parcel.
    Routine CheckFullBag()
    {
        const Ref<NetworkPlayer> other = SpawnTemporaryPlayer(route->terminal->Position() + North);
        const Ref<NetworkInventory> bag = other->Get<NetworkInventory>();
        const Ref<NetworkCourierJob> otherJob = other->Get<NetworkCourierJob>();
        Check(bag->TryAddOnServer(Medkit, 60) && otherJob->TryStartOnServer(*route->terminal),
              "FULL_TEST_START");
        co_await Seconds(GateSeconds);

        // The job was started beside the terminal, and the player is then moved to the pickup. A
        // blocked issue must keep the job at GoToPickup, so that the parcel can still be fetched
        // later.
        other->Object().SetPosition(route->pickup->Position() + North);
        Check(!otherJob->TryCollectOnServer(*route->pickup) &&
                  otherJob->State() == CourierState::GoToPickup && ParcelSlots(*bag).empty(),
              "FULL_BLOCKS_ISSUE");
        other->NetObject()->Despawn();
        co_await NextFrame();
    }

    Routine CheckWrongPoint()
    {
        const auto elsewhere = [this](const CourierPoint& point) {
            return point.pointId != job->DestinationId();
        };
        // at(0) throws if every delivery point has the assigned id, so the route needs at least
        // two different ones.
        const Ref<CourierPoint> wrong = Where(route->deliveries, elsewhere).at(0);
        co_await Approach(wrong);
        Check(interactor->Current() != wrong.Get(), "WRONG_POINT_NO_HINT");
        // The counter must rise, which shows that the server received the request and turned it
        // down, beyond the hint being absent on screen.
        const int rejected = interactor->ServerRejectedRequests();
        co_await RefusedRequest(wrong, GateSeconds);
        Check(Balance() == 0 && job->State() == CourierState::Delivering &&
                  interactor->ServerRejectedRequests() > rejected,
              "WRONG_POINT_SERVER_REJECT");
    }

    // Needs an active order with its parcel in the bag, where order is that order's id. Each case
    // breaks one condition and then restores it, so that the ordinary delivery that follows can
    // succeed.
    Routine CheckRefusedDeliveries(uint64_t order)
    {
        const Ref<CourierPoint> correct = Assigned();
        co_await Approach(correct);
        Check(inventory->RemoveQuestOnServer(Parcel, order), "REMOVE_PARCEL_TEST_SETUP");
        Check(!job->TryDeliverOnServer(*correct) && Balance() == 0, "NO_DELIVERY_WITHOUT_PARCEL");

        // Any id other than the active one would do: for order 7 the parcel is bound to 10'007. A
        // parcel is then present, but it belongs to no running order.
        const uint64_t stale = order + 10'000;
        Check(inventory->TryAddQuestOnServer(Parcel, stale), "STALE_BINDING_TEST_SETUP");
        co_await Seconds(GateSeconds);
        Check(!job->TryDeliverOnServer(*correct) && Balance() == 0 &&
                  !inventory->HasQuestOnServer(Parcel, order),
              "STALE_ORDER_REJECT");
        // Swaps the matching parcel back in, so the next refusal can only be due to the full
        // wallet.
        inventory->RemoveQuestOnServer(Parcel, stale);
        inventory->TryAddQuestOnServer(Parcel, order);
        co_await Seconds(GateSeconds);

        // The balance is zero here, so Cap is accepted and leaves no room for a reward. The
        // delivery must fail as a whole, keeping both the parcel and the job state.
        wallet->CreditOnServer(Cap);
        Check(!job->TryDeliverOnServer(*correct) && Parcels() == 1 &&
                  job->State() == CourierState::Delivering,
              "OVERFLOW_DELIVERY_KEEPS_PARCEL");
        // Empties the wallet again, as the delivery after this expects a total of exactly 50'000.
        CheckQuietly(wallet->SpendOnServer(Cap), "OVERFLOW_DELIVERY_KEEPS_PARCEL");
        co_await Seconds(GateSeconds);
    }

    /// Leaves the host with an order and its parcel.
    Routine CheckUnconscious()
    {
        co_await Approach(route->terminal);
        // Full damage knocks the player out after reaching the terminal, so only the missing
        // consciousness can stop the start.
        health->ApplyDamageOnServer(100);
        co_await RefusedRequest(route->terminal, GateSeconds);
        Check(!job->Active() && Balance() == 50'000, "UNCONSCIOUS_CANNOT_START");
        health->ReviveOnServer();

        co_await Begin();
        co_await Collect();
        // Knocked out with the parcel already collected. The refused delivery must cost neither
        // parcel nor money, and the order stays active after the revival.
        health->ApplyDamageOnServer(100);
        co_await Approach(Assigned());
        Check(!job->TryDeliverOnServer(*Assigned()) && Parcels() == 1 && Balance() == 50'000,
              "UNCONSCIOUS_CANNOT_DELIVER");
        health->ReviveOnServer();
    }

    // The host's counterpart to Client(): first order compared and paid, second abandoned by
    // leaving, third paid after the return. Both sides must keep this sequence.
    Routine WatchClient()
    {
        co_await AwaitPlayers(2);
        co_await AwaitClientOrder();
        Check(Remote<NetworkCourierJob>()->OrderId() != job->OrderId() &&
                  Remote<NetworkCourierJob>()->DestinationId() != job->DestinationId(),
              "INDEPENDENT_ACTIVE_ORDERS");
        // Each bag is asked about the other player's order id, since a parcel counts only for the
        // order it was issued with.
        Check(!inventory->HasQuestOnServer(Parcel, Remote<NetworkCourierJob>()->OrderId()) &&
                  !Remote<NetworkInventory>()->HasQuestOnServer(Parcel, job->OrderId()),
              "FOREIGN_ORDER_BINDING_REJECT");

        // Delivers the order left over from CheckUnconscious(), raising the host from 50'000 to
        // 100'000.
        co_await Deliver(100'000);
        // Players are solid, and the client's last parcel goes to this same point.
        Place(job->Position() + Vec3::Right * 2, 0);
        Own<NetworkTransform>().Teleport();
        co_await Until([this] { return Remote<NetworkWallet>()->BalanceKopeks() == 50'000; });
        Check(Balance() == 100'000, "INDEPENDENT_BALANCES");

        co_await UntilState(Remote<NetworkCourierJob>(), CourierState::Delivering);
        // Noted while the client is still connected, to compare with the order it starts after
        // coming back.
        const uint64_t abandoned = Remote<NetworkCourierJob>()->OrderId();
        co_await AwaitPlayers(1);
        Check(std::ranges::all_of(route->deliveries,
                                  [](const auto& point) { return point->IsSpawned(); }),
              "DISCONNECT_DOES_NOT_LOCK_POINTS");

        co_await AwaitPlayers(2);
        co_await Until([this] { return Remote<NetworkCourierJob>()->Active(); });
        Check(Remote<NetworkCourierJob>()->OrderId() != abandoned, "RECONNECT_NEW_ORDER_ID");
        // The client's 100'000 is made up of the first and third orders. The abandoned second one
        // must add nothing.
        co_await Until([this] { return Remote<NetworkWallet>()->BalanceKopeks() == 100'000; });
        Check(Balance() == 100'000, "RECONNECT_NO_OLD_REWARD");
        co_await AwaitPlayers(1);
    }

    // Has its own 12 second limit, so that a stuck client is reported with its position, reach,
    // request counts and health.
    Routine AwaitClientOrder()
    {
        const double end = Clock::Real() + 12;
        while (Remote<NetworkCourierJob>()->State() != CourierState::Delivering) {
            if (Clock::Real() > end) {
                const PlayerInteractor& other = *Remote<PlayerInteractor>();
                throw std::runtime_error(
                    fmt::format("Client order timeout: position={} terminal={} canReach={} "
                                "accepted={} rejected={} health={}",
                                other.Position(), route->terminal->Position(),
                                Text::Flag(other.CanReachOnServer(*route->terminal)),
                                other.ServerAcceptedRequests(), other.ServerRejectedRequests(),
                                other.health->CurrentHealth()));
            }
            co_await NextFrame();
        }
    }

    Routine Client()
    {
        co_await JoinAndBind(ui->clientButton, 2);
        Check(Balance() == 0 && !job->Active() && Parcels() == 0, "FRESH_CLIENT_STATE");
        // The host already holds 50'000, an order and a parcel by now, yet this client must see
        // only empty values for that player.
        Check(Remote<NetworkWallet>()->BalanceKopeks() == 0 &&
                  !Remote<NetworkCourierJob>()->Active() &&
                  Remote<NetworkInventory>()->SlotCount() == 0,
              "LATE_JOIN_OWNER_ONLY_DATA");
        // Server-side calls made from a client must return false, and the order begun next relies
        // on no job having been started here.
        Check(!wallet->CreditOnServer(50'000) && !wallet->SpendOnServer(1) &&
                  !job->TryStartOnServer(*route->terminal),
              "CLIENT_CANNOT_MUTATE_SERVER_STATE");

        co_await Begin();
        co_await Collect();
        // Holds the order in Delivering for a while, because the host polls for that state before
        // comparing the two orders.
        co_await Seconds(1.2);
        co_await Deliver(50'000);
        Check(Remote<NetworkWallet>()->BalanceKopeks() == 0, "REMOTE_BALANCE_NOT_SENT");

        co_await Begin();
        co_await Collect();
        // Gives the host time to see the second order and note its id before the connection drops.
        co_await Seconds(0.8);
        co_await PressDisconnect(1.2);
        // Joining again also rebinds job, wallet and route, since the earlier references belong to
        // the previous connection's player.
        co_await JoinAndBind(ui->clientButton, 2);
        Check(Balance() == 50'000 && !job->Active() && Parcels() == 0,
              "RECONNECT_PERSISTS_WALLET_RESETS_JOB_PARCEL");

        // Subscribed after the return, so only the third order's reward is counted. The short wait
        // before the check leaves time for a duplicate event to arrive.
        wallet->Changed.Subscribe(*this, [this] { ++walletEvents; });
        co_await Begin();
        co_await Collect();
        co_await Deliver(100'000);
        co_await Seconds(GateSeconds);
        Check(walletEvents == 1, "RECONNECT_SINGLE_WALLET_EVENT");
        wallet->Changed.Unsubscribe(*this);
        co_await PressDisconnect();
    }

    Routine Preview()
    {
        co_await JoinAndBind(ui->hostButton, 1);
        co_await Approach(route->terminal);
        Mark("PREVIEW_READY");
        StayUp();
    }

    // Has to run after every join, because the route is reached through the job of the newly
    // joined player.
    Routine JoinAndBind(Ref<UiButton> button, size_t players)
    {
        co_await Join<CourierHud>(button, players, "OWNER_HUD");
        job = Own<NetworkCourierJob>();
        wallet = Own<NetworkWallet>();
        route = job->Route();
    }

    // Stands 1.7 units from the point and turns to face it. Delivery point 2 and the points that
    // are not deliveries are approached from the +Z side at 180 degrees, the other deliveries from
    // the -Z side at 0.
    Routine Approach(Ref<CourierPoint> point)
    {
        const bool north = point->kind != CourierPointKind::Delivery || point->pointId == 2;
        Place(point->Position() + (north ? North : -North) + Vec3::Up * 0.05f, north ? 180 : 0);
        Own<NetworkTransform>().Teleport();
        co_await Seconds(0.65);
    }

    // Requires no active order, since the same terminal offers to cancel while one is running.
    // Ends at GoToPickup, which Collect() needs.
    Routine Begin()
    {
        co_await Approach(route->terminal);
        Check(Caption() == "Начать работу курьера", "TERMINAL_START_HINT");
        interactor->RequestInteraction();
        co_await UntilState(job, CourierState::GoToPickup);
        co_await CheckAfter(
            0.15, [&] { return Caption() == "Отменить работу курьера"; },
            "TERMINAL_CONTEXT_CANCEL_HINT");
    }

    Routine Collect()
    {
        co_await Approach(route->pickup);
        Check(Caption() == "Забрать посылку", "PICKUP_STAGE_HINT");
        const Ref<CourierHud> courierHud = Own<CourierHud>();
        Check(courierHud->MarkerVisible() && Text::Contains(courierHud->GoalText(), "складе"),
              "LOCAL_GOAL_MARKER");
        // The bag is opened only to see the marker disappear, and closed again before the
        // interaction is requested.
        Own<InventoryView>().Toggle();
        Check(!courierHud->MarkerVisible(), "MARKER_HIDDEN_IN_BAG");
        Own<InventoryView>().Close();
        interactor->RequestInteraction();
        co_await UntilState(job, CourierState::Delivering);
    }

    // The argument is the whole balance after the delivery, not the reward: a second 50'000 is
    // passed as 100'000.
    Routine Deliver(int64_t expected)
    {
        // Looked up before the delivery and kept, because the repeated request below needs the
        // same point after the order has ended.
        const Ref<CourierPoint> point = Assigned();
        co_await Approach(point);
        Check(Caption() == "Доставить посылку", "CORRECT_DELIVERY_HINT");
        interactor->RequestInteraction();
        co_await Until([&] { return !job->Active() && Balance() == expected; });
        // Asks again at the same point once the order is finished. A second payment would push the
        // balance past the expected total.
        co_await RefusedRequest(point, GateSeconds, 10);
        Check(Balance() == expected && Parcels() == 0, "EXACT_REWARD_NO_DOUBLE_CLICK");
    }

    // Captures by value, because the condition is polled after this function has returned.
    static Wait UntilState(Ref<NetworkCourierJob> whose, CourierState state)
    {
        return Until([=] { return whose->State() == state; });
    }

    // Looks the other player up on every call, so it still finds the right one after the client
    // has left and returned.
    template <class T>
    Ref<T> Remote() const
    {
        return RemotePlayer()->Get<T>();
    }

    // Meaningful only while an order has a destination, so callers use it after Collect() and
    // before the delivery completes.
    Ref<CourierPoint> Assigned() const { return route->FindDelivery(job->DestinationId()); }
    size_t Parcels() const { return ParcelSlots(*inventory).size(); }

    Ref<NetworkCourierJob> job;
    Ref<NetworkWallet> wallet;
    Ref<CourierRoute> route;
    int walletEvents = 0;
};

// The preview flag is listed beside the main one, and Script() then tells the two apart.
const bool registered =
    SmokeRegistry::Add<CourierSmokeTest>({.flag = "-zolvan-courier-smoke",
                                          .otherFlags = {PreviewFlag},
                                          .word = "COURIER",
                                          .deadline = 130,
                                          .deadlineFormat = "ZOLVAN_COURIER_TIMEOUT",
                                          .failureFormat = "ZOLVAN_COURIER_FAILED {}"});

} // namespace
} // namespace Zolvan
