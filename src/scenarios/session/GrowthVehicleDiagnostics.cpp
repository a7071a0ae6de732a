/*
 * Logs one line per matching car about every two seconds. Boot adds the component only when its
 * flag is on the command line, and OnFrame then does the work: it filters the vehicles, turns
 * their wheels into text through Describe and joins that text into the car's line.
 */
#include "scenarios/session/GrowthVehicleDiagnostics.h"

#include "engine/core/CommandLine.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Wheel.h"
#include "engine/scene/Objects.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"

namespace Zolvan {
namespace {

constexpr double LogSeconds = 2;

std::string Describe(const Wheel& wheel)
{
    // Both the ground and its collider can be null, so both are tested before the name is read;
    // otherwise the contact reads "none".
    const bool touching = wheel.Ground() && wheel.Ground()->collider;
    return fmt::format("{}:ground={},contact={},rpm={:.1f},torque={},brake={}", wheel.Name(),
                       Text::Flag(wheel.Grounded()),
                       touching ? wheel.Ground()->collider->Name() : "none", wheel.Rpm(),
                       wheel.motorTorque, wheel.brakeTorque);
}

} // namespace

void GrowthVehicleDiagnostics::Boot()
{
    if (CommandLine::Has("-zolvan-growth-diagnostics"))
        SceneObject::Create("GrowthVehicleDiagnostics").Add<GrowthVehicleDiagnostics>();
}

bool GrowthVehicleDiagnostics::IsGrowthCar(const NetworkVehicle& vehicle)
{
    return Text::Contains(vehicle.Name(), "SUV") || Text::Contains(vehicle.Name(), "Cabriolet");
}

void GrowthVehicleDiagnostics::OnFrame()
{
    if (Clock::Unscaled() < next)
        return;
    // Counts from now and not from the old mark, so a stall is not caught up: after a hang from 10
    // to 15 the next lines come at 17. The unscaled clock keeps the pace independent of game
    // speed.
    next = Clock::Unscaled() + LogSeconds;

    for (const NetworkVehicle& car : Objects::Each<NetworkVehicle>()) {
        if (!car.IsServer() || !car.Seat()->Driver() || !IsGrowthCar(car))
            continue;
        const VehiclePhysics& physics = *car.Physics();
        std::vector<std::string> wheels;
        for (const Ref<Wheel>& wheel : physics.wheels)
            wheels.push_back(Describe(*wheel));
        Log::Info("ZOLVAN_GROWTH_PHYSICS {} pos={} speed={} input={} {}", car.Name(),
                  car.Position(), physics.SpeedKph(), physics.AppliedInput().Throttle,
                  Text::Join(wheels, ";"));
    }
}

} // namespace Zolvan
