/*
 * Runs one player's courier order on the server and replicates it to the owner. An order goes from
 * the terminal to the pickup and on to a delivery point, or straight to the delivery point when
 * the terminal hands the parcel over. The quest item and the order belong together through the
 * order id: IssueParcel adds the item before it advances the order, and EndOrder removes it before
 * clearing the order. Results reach the owner as notices, while Publish reports changes of the
 * order itself.
 */
#include "game/economy/courier/NetworkCourierJob.h"

#include "engine/scene/Objects.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/Payments.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/Engagements.h"
#include "game/session/progression/NetworkProgression.h"

namespace Zolvan {
namespace {

constexpr double RequestSeconds = 0.35;

/// Shared by all players for the life of the server process.
uint64_t lastOrderId = 0;

} // namespace

void NetworkCourierJob::OnNetworkStarted()
{
    route = Objects::FindFirst<CourierRoute>();
}

void NetworkCourierJob::OnServerStarted()
{
    order.Set({});
    requests.Reset();
    Publish();
}

void NetworkCourierJob::OnClientStarted()
{
    if (IsOwner())
        Publish();
}

void NetworkCourierJob::OnNetworkStopped()
{
    route = nullptr;
    // Forgetting the last published order makes the first Publish of the next session raise
    // Changed again.
    published.reset();
    lastNotice = CourierNotice::None;
}

Ref<CourierPoint> NetworkCourierJob::Goal() const
{
    if (!route || !Active())
        return nullptr;
    return State() == CourierState::GoToPickup ? route->pickup
                                               : route->FindDelivery(DestinationId());
}

void NetworkCourierJob::RequestCancel()
{
    if (IsOwner())
        CancelServerRpc();
}

bool NetworkCourierJob::TryStartOnServer(const CourierPoint& terminal)
{
    // This refusal sends a notice, while the checks that follow return false without one.
    if (Engaged(Object(),
                {Engagement::CoffeeBatch, Engagement::WorkContract, Engagement::TakingContract})) {
        Notify(CourierNotice::InvalidAction);
        return false;
    }
    // ValidPoint also proves that the route exists, which the code below relies on. Gate runs
    // first, so a request that fails a later check still starts the cooldown.
    if (!Gate() || !ValidPoint(terminal, CourierPointKind::Terminal) || Active() ||
        inventory->HasQuestItemsOnServer())
        return false;

    const Ref<NetworkProgression> progression = Get<NetworkProgression>();
    const float multiplier = progression ? progression->RewardMultiplier() : 1;
    // The reward is worked out once, here: 50,000 kopeks at a multiplier of 1.5 gives 75,000.
    const CourierOrder started{.State = CourierState::GoToPickup,
                               .OrderId = lastOrderId + 1,
                               .RewardKopeks =
                                   Math::RoundToInt(static_cast<float>(Reward) * multiplier)};
    if (!route->handoverAtTerminal) {
        order.Set(started);
        Notify(CourierNotice::Started);
    } else if (!IssueParcel(started)) {
        return false;
    }
    // The number is used up only when the start succeeds. If a terminal handover fails for lack of
    // space, the next order takes the same number.
    lastOrderId = started.OrderId;
    return true;
}

bool NetworkCourierJob::TryCollectOnServer(const CourierPoint& pickup)
{
    // IssueParcel stands last because it changes the inventory and the order. The state test keeps
    // a player who already has the parcel from getting a second one.
    return Gate() && ValidPoint(pickup, CourierPointKind::Pickup) &&
           State() == CourierState::GoToPickup && IssueParcel(order.Value());
}

bool NetworkCourierJob::TryDeliverOnServer(const CourierPoint& delivery)
{
    // The parcel must carry this order's id, so an item from another order does not count.
    if (!Gate() || !ValidPoint(delivery, CourierPointKind::Delivery) || Goal() != &delivery ||
        !inventory->HasQuestOnServer(ParcelId, OrderId()))
        return false;

    // Payment is the one step that can be refused, so it comes first. The gate has just closed,
    // which keeps a second request, even one made by a listener, from being paid as well.
    if (!SettleWithPlayer(Object(), order->RewardKopeks, 1)) {
        Notify(CourierNotice::BalanceLimit);
        return false;
    }
    EndOrder(CourierNotice::Completed);
    return true;
}

bool NetworkCourierJob::TryCancelAtTerminalOnServer(const CourierPoint& terminal)
{
    return Gate() && ValidPoint(terminal, CourierPointKind::Terminal) && CancelOnServer();
}

bool NetworkCourierJob::CancelOnServer()
{
    // There is no Gate here, so server code can cancel an order for a dead player or during the
    // cooldown. Requests from the player pass Gate in the callers.
    if (!IsServer() || !Active())
        return false;
    EndOrder(CourierNotice::Cancelled);
    return true;
}

void NetworkCourierJob::HandleCancel()
{
    if (Gate())
        CancelOnServer();
}

bool NetworkCourierJob::Gate()
{
    // The cooldown is tried last, so a dead player's request does not start it.
    return IsServer() && health->IsAlive() && requests.TryStart(RequestSeconds);
}

bool NetworkCourierJob::ValidPoint(const CourierPoint& point, CourierPointKind kind) const
{
    return route && route->IsSpawned() && route->Contains(point) && point.kind == kind &&
           point.IsAvailable() && interactor->CanReachOnServer(point);
}

bool NetworkCourierJob::IssueParcel(CourierOrder next)
{
    // A failed add leaves the order untouched, so the player can make room and try the pickup
    // again.
    if (!inventory->TryAddQuestOnServer(ParcelId, next.OrderId)) {
        Notify(CourierNotice::NoSpace);
        return false;
    }
    next.State = CourierState::Delivering;
    // The turn advances only after the parcel has been added, so a refused attempt does not skip a
    // delivery point.
    next.DestinationId = route->NextOnServer()->pointId;
    next.ParcelIssued = true;
    order.Set(next);
    Notify(CourierNotice::Issued);
    return true;
}

void NetworkCourierJob::EndOrder(CourierNotice notice)
{
    // OrderId reads the current order, so the parcel has to go before the order is cleared.
    inventory->RemoveQuestOnServer(ParcelId, OrderId());
    order.Set({});
    Notify(notice);
}

void NetworkCourierJob::Notify(CourierNotice notice)
{
    NoticeTargetRpc(Owner(), notice);
}

void NetworkCourierJob::ShowNotice(CourierNotice notice)
{
    lastNotice = notice;
    Notified.Raise(notice);
}

void NetworkCourierJob::Publish()
{
    // The optional is empty at first and equals no order, so the first call raises Changed even
    // for an empty order. Later calls with an unchanged order do nothing, which lets the start
    // hooks and replication both call this.
    if (published == order.Value())
        return;
    published = order.Value();
    Changed.Raise();
}

} // namespace Zolvan
