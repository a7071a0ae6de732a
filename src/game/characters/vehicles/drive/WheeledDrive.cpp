/*
 * Each step turns the driver's input into a steering angle and pedals, caps the drive at top
 * speed, and writes torques to every wheel. Unless the body sleeps, it then corrects the motion: a
 * two-wheeler is set upright and given its yaw rate, while other vehicles get anti-roll forces on
 * each pair of wheels. Last come the limit on horizontal speed and the check that puts a vehicle
 * at rest to sleep. The order of `vehicle.wheels` matters: front before rear on a two-wheeler,
 * left before right in each pair otherwise.
 */
#include "game/characters/vehicles/drive/WheeledDrive.h"

#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "game/characters/vehicles/VehicleMotion.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/drive/Pedals.h"
#include <algorithm>

namespace Zolvan {

namespace {

constexpr float IdleDrive = 0.01f;
constexpr float ParkAfterSeconds = 0.35f;
// Squared, to compare without a root: about 0.16 m/s here, and about 0.14 radians a second for the
// spin.
constexpr float StillSpeedSquared = 0.025f;
constexpr float StillSpinSquared = 0.02f;
constexpr float FastestYaw = Math::Radians(75);
constexpr float ShortestWheelbase = 0.5f;

} // namespace

float WheeledDrive::Step()
{
    const VehicleInputState& input = vehicle.AppliedInput();
    const float speed = vehicle.SignedSpeed();
    const float kph = speed * KphPerMetreASecond;
    const float steeringAngle =
        input.Steering * Math::Lerp(vehicle.lowSpeedSteer, vehicle.highSpeedSteer,
                                    std::abs(kph) / vehicle.maxSpeedKph);
    Pedals pedals = Pedals::From(input, speed, !vehicle.twoWheeler);
    // At the limit only the drive is cut. The brakes stay as they were, and the vehicle then
    // counts as not driven, so rolling resistance applies.
    if (pedals.drive > 0 ? kph >= vehicle.maxSpeedKph : -kph >= vehicle.reverseSpeedKph)
        pedals.drive = 0;
    const bool driven = std::abs(pedals.drive) >= IdleDrive;

    for (size_t index = 0; index < vehicle.wheels.size(); ++index) {
        Wheel& wheel = *vehicle.wheels[index];
        const bool drives = vehicle.twoWheeler ? index == 1 : index < 2;
        wheel.steerAngle = vehicle.Steers(index) ? steeringAngle : 0;
        wheel.motorTorque = drives ? pedals.drive * vehicle.motorTorque : 0;
        wheel.brakeTorque = pedals.brake * vehicle.brakeTorque +
                            (input.Handbrake && index >= 2 ? vehicle.handbrakeTorque : 0) +
                            (driven ? 0 : vehicle.rollingResistance);
    }

    RigidBody& body = *vehicle.Body();
    // The wheels have their torques by now, but the body's motion is left alone while it sleeps.
    if (body.IsSleeping())
        return steeringAngle;

    if (vehicle.twoWheeler) {
        Balance(speed, steeringAngle);
    } else {
        for (size_t left = 0; left + 1 < vehicle.wheels.size(); left += 2)
            Stabilize(left, left + 1);
    }
    const Vec3 velocity = body.Velocity();
    // The vertical speed is kept out of the limit, so a fall is not slowed.
    body.SetVelocity(
        ClampLength(velocity.Flat(), vehicle.maxSpeedKph / KphPerMetreASecond).WithY(velocity.y));
    Park(driven);
    return steeringAngle;
}

bool WheeledDrive::AllWheelsGrounded() const
{
    return std::ranges::all_of(vehicle.wheels, [](const auto& wheel) { return wheel->Grounded(); });
}

void WheeledDrive::Stabilize(size_t left, size_t right)
{
    RigidBody& body = *vehicle.Body();
    const Pose pose{body.Position(), body.Rotation()};
    const Wheel& leftWheel = *vehicle.wheels[left];
    const Wheel& rightWheel = *vehicle.wheels[right];
    // The side with the greater extension is pushed down and the other up by the same amount.
    // Extensions of 0.3 and 0.1 with an `antiRoll` of 5000 give 1000 each way.
    const float force = (leftWheel.Extension() - rightWheel.Extension()) * vehicle.antiRoll;
    for (const auto& [wheel, lift] :
         {std::pair(&leftWheel, -force), std::pair(&rightWheel, force)}) {
        if (wheel->Grounded())
            body.AddForceAt(pose.rotation * Vec3::Up * lift,
                            pose.ToWorld(wheel->Object().LocalPosition()));
    }
}

// The rider holds it upright and turns it as its handlebar points. It is left free to pitch, so
// that both wheels stay on a ramp.
void WheeledDrive::Balance(float speed, float steeringAngle)
{
    Wheel& front = *vehicle.wheels[0];
    const Wheel& rear = *vehicle.wheels[1];
    if (!front.Grounded() && !rear.Grounded())
        return;

    const float wheelbase =
        std::max(std::abs(front.Object().LocalPosition().z - rear.Object().LocalPosition().z),
                 ShortestWheelbase);
    // The yaw rate of a wheelbase following its front wheel. At 5 m/s, with 1.25 m and 20 degrees,
    // it is 4 * 0.364 = 1.46 radians a second, above the limit of 1.31.
    float yawRate = speed / wheelbase * std::tan(Math::Radians(steeringAngle));
    if (std::abs(yawRate) > FastestYaw) {
        yawRate = std::copysign(FastestYaw, yawRate);
        // The wheel is turned back to match the capped rate, about 18 degrees in that example, or
        // it would scrub sideways. Speed cannot be zero here, as the yaw rate would be zero too.
        front.steerAngle = Math::Degrees(std::atan(yawRate * wheelbase / speed));
    }

    RigidBody& body = *vehicle.Body();
    const Quat upright = Quat::LookRotation(body.Rotation() * Vec3::Forward);
    body.TurnTo(upright);
    // Of the old spin only the pitch survives; roll is dropped and yaw is replaced.
    body.SetAngularVelocity(Project(body.AngularVelocity(), upright * Vec3::Right) +
                            Vec3::Up * yawRate);
}

void WheeledDrive::Park(bool driven)
{
    RigidBody& body = *vehicle.Body();
    const bool still = !driven && AllWheelsGrounded() &&
                       body.Velocity().LengthSquared() < StillSpeedSquared &&
                       body.AngularVelocity().LengthSquared() < StillSpinSquared;
    // One step of movement starts the wait again.
    idleSeconds = still ? idleSeconds + Clock::PhysicsStep : 0;
    if (idleSeconds > ParkAfterSeconds) {
        idleSeconds = 0;
        body.Sleep();
    }
}

} // namespace Zolvan
