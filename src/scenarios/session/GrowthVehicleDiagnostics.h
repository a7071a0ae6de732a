#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class NetworkVehicle;

/// Logs the wheels and the input of every driven SUV and cabriolet that this process simulates.
class GrowthVehicleDiagnostics final : public Component {
public:
    /// Creates the logger when its flag is on the command line.
    static void Boot();
    static bool IsGrowthCar(const NetworkVehicle& vehicle);

private:
    void OnFrame() override;

    double next = 0;
};

} // namespace Zolvan
