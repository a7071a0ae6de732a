/*
 * Takes a test player through a car ride: into the seat, along a course, to a stop and out again.
 * Input goes in through the owner's VehicleInputController, whose test override HoldControls
 * switches on and ReleaseControls switches off. DriveTo returns with its last input still held, so
 * a script goes on to StopVehicle or ExitVehicle rather than leave the car to itself. Drives,
 * which compares the seat's driver with the player's network object, decides whether the player is
 * in.
 */
#include "scenarios/harness/SmokeTest.h"

#include "engine/net/NetworkTransform.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/interaction/PlayerInteractor.h"

namespace Zolvan {

Vec3 SmokeTest::DriverSide(const NetworkVehicle& vehicle, float metresOut)
{
    return vehicle.Object().PointToWorld({-metresOut, 0.2, 0.1});
}

float SmokeTest::SpeedOf(const NetworkVehicle& vehicle)
{
    // The sign is dropped, so a car that rolls backwards fast does not pass for a slow one in
    // DriveTo and StopVehicle.
    return std::abs(vehicle.Motion().Speed);
}

bool SmokeTest::Drives(const NetworkVehicle& vehicle) const
{
    return vehicle.Seat()->Driver() == player->NetObject();
}

void SmokeTest::FaceSeat(const NetworkVehicle& vehicle)
{
    // Flattened before use, so the player turns about the vertical and does not tilt towards a
    // higher or lower seat.
    const Vec3 way = vehicle.Seat()->InteractionPosition() - player->Position();
    player->Object().SetRotation(Quat::LookRotation(way.Flat()));
    Own<NetworkTransform>().SendNow();
}

Routine SmokeTest::EnterVehicle(Ref<NetworkVehicle> vehicle, EntryStyle style)
{
    const Ref<PlayerInteractor> interactor = player->interactor;
    if (style.by == EntryBy::RawRequest) {
        RawRequest(*vehicle);
    } else {
        // Neither the click nor RequestInteraction names a seat, so the prompt must be on this
        // very seat first.
        co_await Until([&] { return interactor->Current() == vehicle->Seat(); }, style.promptLabel,
                       style.promptSeconds);
        if (style.by == EntryBy::Button)
            interactor->View()->ActionButton()->Click();
        else
            interactor->RequestInteraction();
    }
    co_await Until([&] { return Drives(*vehicle); }, style.seatedLabel, style.seconds);
}

void SmokeTest::HoldControls(const VehicleInputState& input)
{
    Own<VehicleInputController>().TestOverride = true;
    Own<VehicleInputController>().TestInput = input;
}

void SmokeTest::ReleaseControls()
{
    // TestInput keeps its last value; the next HoldControls overwrites it.
    Own<VehicleInputController>().TestOverride = false;
}

Routine SmokeTest::DriveTo(Ref<NetworkVehicle> vehicle, Vec3 goal, DriveStyle style)
{
    // An angle of 30 degrees or more to the goal gives full steering, 15 degrees gives half.
    constexpr float FullLockDegrees = 30;
    // Leaves a band without throttle or brake: at a wanted 18, throttle works below 18 and the
    // brake above 21.
    constexpr float ToleratedExcessKph = 3;

    const double end = Clock::Real() + style.seconds;
    while (FlatDistance(goal, vehicle->Position()) > style.radius) {
        if (Clock::Real() > end)
            throw std::runtime_error(Fill(style.blockedFormat, vehicle->Position()));

        const Vec3 way = (goal - vehicle->Position()).Flat();
        const float wanted = way.Length() < style.approachMetres ? style.approachKph : style.kph;
        const float angle = SignedAngle(vehicle->Object().Forward(), way, Vec3::Up);
        HoldControls({.Throttle = SpeedOf(*vehicle) < wanted ? style.throttle : 0,
                      .Brake = SpeedOf(*vehicle) > wanted + ToleratedExcessKph ? style.brake : 0,
                      .Steering = Math::Clamp(angle / FullLockDegrees, -1, 1)});
        co_await NextFrame();
    }
}

Routine SmokeTest::StopVehicle(Ref<NetworkVehicle> vehicle, std::string label, double seconds,
                               float belowKph)
{
    HoldControls(VehicleInputState::Stop);
    co_await Until([&] { return SpeedOf(*vehicle) < belowKph; }, label, seconds);
}

Routine SmokeTest::ExitVehicle(Ref<NetworkVehicle> vehicle, std::string label, double seconds)
{
    vehicle->Seat()->RequestExit();
    // Waits for both ends of the link, the seat's driver and the player's own seat, before the
    // override is dropped.
    co_await Until([&] { return !Drives(*vehicle) && !player->VehicleSeat(); }, label, seconds);
    ReleaseControls();
}

Routine SmokeTest::RefusedExit(Ref<NetworkVehicle> vehicle, double seconds, std::string label)
{
    const Ref<VehicleInputController> controls = Own<VehicleInputController>();
    // A notice left from before would end the wait below at once.
    controls->SetNotice({});
    vehicle->Seat()->RequestExit();
    co_await AwaitRefusal(seconds,
                          [&] { return !controls->Notice().empty() || !Drives(*vehicle); });
    Check(Drives(*vehicle), label);
}

} // namespace Zolvan
