#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/shared/RequestPace.h"

namespace Zolvan {

class NetworkVehicle;

/// The part of `NetworkProgression` that sells the starter sedan, and brings it out and puts it
/// away. Only the ownership is saved: the car leaves the world with its player.
class PlayerGarage final : public NetworkComponent {
public:
    ServerCall<int> GarageRpc{*this, &PlayerGarage::HandleAction};
    RequestPace requests{1};

    /// Why nothing is possible while not `Available`.
    static constexpr const char* NotAvailable =
        "Выйдите на улицу пешком, без розыска и активного служебного действия.";

    /// Whether cars are handed out at the parking place of that id.
    static bool Serves(std::string_view parkingId);

    bool Available() const;
    int Owned() const { return ownedCar.Value(); }
    void Restore(int stored) { ownedCar.Set(stored); }
    Ref<NetworkVehicle> Car() const;
    std::string_view Notice() const;
    /// A `NetworkProgression::GarageAction`.
    bool Try(int action);

private:
    void OnServerStopped() override { RemoveCar(); }

    void HandleAction(int action);
    bool TryBuy();
    bool TryIssue();
    bool TryStore();
    void RemoveCar();
    /// Sets the notice and passes the outcome on.
    bool Report(bool done, std::string text);

    Replicated<int> ownedCar{*this, Readers::Owner};
    Replicated<NetworkRef> personalCar{*this, Readers::Owner};
    Replicated<std::string> notice{*this, Readers::Owner};
};

} // namespace Zolvan
