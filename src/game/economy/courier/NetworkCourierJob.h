#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/economy/courier/CourierNotice.h"
#include "game/economy/courier/CourierOrder.h"
#include "game/economy/courier/CourierPointKind.h"
#include "game/shared/Cooldown.h"

#include <optional>

namespace Zolvan {

class CourierPoint;
class CourierRoute;
class NetworkHealth;
class NetworkInventory;
class PlayerInteractor;

/// A player's courier order. Only the owner sees it, and it ends with the connection.
class NetworkCourierJob final : public NetworkComponent {
public:
    static constexpr uint16_t ParcelId = 2;
    /// Kopeks, before the player's reward multiplier.
    static constexpr int64_t Reward = 50'000;

    Ref<NetworkInventory> inventory;
    Ref<NetworkHealth> health;
    Ref<PlayerInteractor> interactor;

    /// On the server and on the owner.
    Event<> Changed;
    /// On the owner.
    Event<CourierNotice> Notified;

    CourierState State() const { return order->State; }
    bool Active() const { return State() != CourierState::None; }
    uint16_t DestinationId() const { return order->DestinationId; }
    uint64_t OrderId() const { return order->OrderId; }
    /// Empty on a map without one.
    const Ref<CourierRoute>& Route() const { return route; }
    /// The pickup or delivery point that the order leads to; empty without an order.
    Ref<CourierPoint> Goal() const;
    CourierNotice LastNotice() const { return lastNotice; }

    void RequestCancel();

    bool TryStartOnServer(const CourierPoint& terminal);
    bool TryCollectOnServer(const CourierPoint& pickup);
    bool TryDeliverOnServer(const CourierPoint& delivery);
    bool TryCancelAtTerminalOnServer(const CourierPoint& terminal);
    /// False when there is no order.
    bool CancelOnServer();

private:
    friend struct TestAccess;

    void OnNetworkStarted() override;
    void OnServerStarted() override;
    void OnClientStarted() override;
    void OnNetworkStopped() override;

    bool Gate();
    bool ValidPoint(const CourierPoint& point, CourierPointKind kind) const;
    bool IssueParcel(CourierOrder next);
    void EndOrder(CourierNotice notice);
    void HandleCancel();
    void Notify(CourierNotice notice);
    void ShowNotice(CourierNotice notice);
    void Publish();

    Replicated<CourierOrder> order{*this, &NetworkCourierJob::Publish, Readers::Owner};
    ServerCall<> CancelServerRpc{*this, &NetworkCourierJob::HandleCancel};
    TargetCall<CourierNotice> NoticeTargetRpc{*this, &NetworkCourierJob::ShowNotice};

    Ref<CourierRoute> route;
    Cooldown requests;
    std::optional<CourierOrder> published;
    CourierNotice lastNotice = CourierNotice::None;
};

} // namespace Zolvan
