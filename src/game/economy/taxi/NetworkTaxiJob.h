#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/economy/Odometer.h"
#include "game/economy/taxi/TaxiOrder.h"
#include "game/economy/taxi/TaxiRoutes.h"
#include "game/shared/RequestPace.h"

#include <memory>
#include <optional>
#include <string>

namespace Zolvan {

class AmbientCitizen;
class ObjectTemplate;
class VehicleSeat;

/// A player's taxi order. Everyone sees it, since every client draws the passenger.
class NetworkTaxiJob final : public NetworkComponent {
public:
    static constexpr const auto& Stops = TaxiRoutes::Stops;
    static constexpr const auto& StopNames = TaxiRoutes::StopNames;

    /// An `AmbientCitizen`.
    std::shared_ptr<ObjectTemplate> passengerPrefab;

    /// On the owner's client: there is another stop to drive to, or none any more.
    Event<> GoalChanged;

    RequestPace requests{0.35};

    TaxiPhase Phase() const { return order->phase; }
    bool Active() const { return Phase() != TaxiPhase::Off; }
    int64_t Fare() const { return order->fare; }
    std::string Notice() const;
    Vec3 Destination() const { return Stops[GoalStop()]; }
    std::string_view DestinationName() const { return StopNames[GoalStop()]; }
    std::string Goal() const;
    /// On clients, an object that stands at the destination.
    const Ref<SceneObject>& Target() const { return target; }

    void RequestOrder();
    void RequestCancel();

private:
    friend struct TestAccess;

    void OnClientStarted() override;
    void OnClientStopped() override;
    void OnServerStopped() override;
    void OnFrame() override;

    int GoalStop() const;
    /// The seat of the taxi that the player drives, if they are free to work; else empty.
    Ref<VehicleSeat> EligibleSeat() const;
    void HandleOrder();
    void HandleCancel();
    void TickServer();
    bool RestedAtGoal(const VehicleSeat& seat);
    void FinishRide();
    void End(std::string text);

    void NoticeNewGoal();
    void PresentPassenger();

    Replicated<TaxiOrder> order{*this};
    Replicated<std::string> notice{*this, Readers::Owner};
    ServerCall<> OrderRpc{*this, &NetworkTaxiJob::HandleOrder};
    ServerCall<> CancelRpc{*this, &NetworkTaxiJob::HandleCancel};

    double expires = 0;              ///< Unscaled seconds.
    std::optional<double> stoppedAt; ///< When the car came to rest at the goal.
    Odometer driven;
    int completed = 0;

    Ref<AmbientCitizen> passenger;
    Ref<SceneObject> target;
    TaxiPhase shown = TaxiPhase::Off; ///< What `GoalChanged` was last raised for.
    int shownStop = -1;
};

} // namespace Zolvan
