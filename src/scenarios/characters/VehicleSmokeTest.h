#pragma once

#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

class VehicleInputController;
class VehicleSeat;

/// The networked cars, end to end: a host and a client that meet along one road, or one client
/// that drives it alone and reports what that costs.
class VehicleSmokeTest final : public SmokeTest {
    // What the client says in the city chat once it has looked, for the host to go on.
    static constexpr std::string_view SawOccupiedCar = "Вижу водителя";
    static constexpr std::string_view SawReusedSeat = "Я снова в городе";

    Routine Script() override;

    Routine HostRoad();
    Routine CheckEntryRules();
    Routine CheckInputRules();
    Routine LeadTheClient();
    Routine SwapCars();
    Routine CheckExitPoints();
    Routine CheckResetAndEjection();

    Routine ClientRoad();
    Routine LoneRoad();
    Routine Touches();
    Routine Measure(std::string point);

    Routine Connect();
    Routine Approach(Ref<NetworkVehicle> vehicle);
    Routine Enter(Ref<NetworkVehicle> vehicle);
    Routine Exit();
    Routine Stop();

    /// The city's sedans, as this client knows them.
    std::vector<Ref<NetworkVehicle>> Cars() const;
    std::vector<Ref<NetworkVehicle>> DrivenCars() const;
    Ref<NetworkVehicle> StartCar() const;
    static size_t AuthoredCars();
    size_t EnabledWheels() const;
    VehicleSeat& Seat() const;
    VehicleInputController& Controls() const;

    Ref<NetworkVehicle> car;
};

} // namespace Zolvan
