/*
 * Carries a body on its wheels for one step, purely by impulses. Solve casts a ray down from each
 * wheel and keeps a Tyre for those that find ground; Push applies suspension and motor impulses,
 * Grip settles braking and cornering in rounds, and Roll turns the wheels to match the resulting
 * speed. The order matters: Push moves the lever that Grip then uses, and Grip limits itself by
 * the load and drive already set. The placement is read once, in the constructor, so a solver
 * serves a single step.
 */
#include "engine/physics/internal/WheelSolver.h"

#include "engine/physics/Wheel.h"
#include "engine/physics/internal/BodyProxy.h"
#include "engine/physics/internal/BulletMath.h"
#include "engine/physics/internal/PhysicsWorld.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Zolvan {

namespace {

// Each tyre's impulse changes the speed under the others, so several rounds are needed for them to
// agree.
constexpr int FrictionRounds = 8;
/// How much stiffer than its spring a suspension is once it has no travel left.
constexpr double BumpStopStiffness = 4;
/// The slip angle, in radians, at which a tyre corners with all its grip.
constexpr double PeakSlip = 0.07;
/// Driving and braking leave the rest of the grip for steering, so a car does not spin.
constexpr double LongitudinalShare = 0.85;
// Compared with the cosine between the ground's normal and the wheel's up axis; 0.3 allows about
// 72 degrees.
constexpr double SteepestRoadCosine = 0.3;

} // namespace

WheelSolver::WheelSolver(BodyProxy& body, double seconds)
    : body(body), seconds(seconds), placement(body.Placement())
{
}

bool WheelSolver::AnyDriven(const BodyProxy& body)
{
    return std::ranges::any_of(body.wheels,
                               [](const Wheel* wheel) { return wheel->motorTorque != 0; });
}

void WheelSolver::Solve()
{
    // All loads are measured before any is applied, or the first wheel would pull the car aside.
    static std::vector<Tyre> tyres;
    // The buffer is shared by all solvers, so two calls of Solve must not overlap.
    tyres.clear();
    // A wheel off the ground keeps its speed, or stops at once when braked.
    for (Wheel* wheel : body.wheels) {
        if (const auto tyre = FindGround(*wheel))
            tyres.push_back(*tyre);
        else
            Roll(*wheel, wheel->brakeTorque > 0 ? 0 : wheel->rpm / 60 * SIMD_2_PI * wheel->radius);
    }
    for (Tyre& tyre : tyres)
        Push(tyre);
    for (int round = 0; round < FrictionRounds; ++round) {
        for (Tyre& tyre : tyres)
            Grip(tyre);
    }
    for (const Tyre& tyre : tyres)
        Roll(*tyre.wheel, body.getVelocityInLocalPoint(tyre.lever).dot(tyre.forward));
}

std::optional<WheelSolver::Tyre> WheelSolver::FindGround(Wheel& wheel) const
{
    const btTransform anchor = placement * PlacementWithin(body.owner.Object(), wheel.Object(), {});
    const btVector3 up = anchor.getBasis().getColumn(1);
    const auto found =
        PhysicsWorld::Get().CastRayFor(body, anchor.getOrigin(), -up, wheel.travel + wheel.radius);
    if (!found || found->hit.contact.normal.dot(up) < SteepestRoadCosine) {
        wheel.ground.reset();
        wheel.extension = 1;
        return std::nullopt;
    }

    const Separation& contact = found->hit.contact;
    const double hanging = found->hit.travel - wheel.radius;
    wheel.ground = found->ToCastHit();
    wheel.extension = float(std::max(hanging, 0.0) / wheel.travel);

    const double steer = btRadians(wheel.steerAngle);
    const btVector3 heading = anchor.getBasis() * btVector3(std::sin(steer), 0, std::cos(steer));
    Tyre tyre{&wheel, contact.point - body.getCenterOfMassPosition(), contact.normal, {}, {}};
    // Both axes lie in the plane of the ground, so grip never adds to or takes from the load.
    tyre.side = contact.normal.cross(heading).normalized();
    tyre.forward = tyre.side.cross(contact.normal);

    // This step's gravity is already in the velocity, but is not yet a motion to be damped.
    const btVector3 fall(0, body.owner.useGravity ? Physics::Gravity * seconds : 0, 0);
    const double rebound = (body.getVelocityInLocalPoint(tyre.lever) - fall).dot(contact.normal);
    // With a travel of 0.3, hanging at 0.1 compresses the spring by 0.2; at -0.05 the bump stop
    // makes it 0.3 + 0.05 + 4 * 0.05 = 0.55.
    const double compression = wheel.travel - hanging + BumpStopStiffness * std::max(-hanging, 0.0);
    tyre.load = std::max(wheel.spring * compression - wheel.damper * rebound, 0.0) * seconds;
    return tyre;
}

void WheelSolver::Push(Tyre& tyre)
{
    const Wheel& wheel = *tyre.wheel;
    body.applyImpulse(tyre.normal * tyre.load, tyre.lever);

    const btVector3 up = placement.getBasis().getColumn(1);
    // Leverage 1 keeps the lever at the contact; 0 moves it level with the centre of mass, where
    // drive and grip tilt the body least.
    tyre.lever -= up * (tyre.lever.dot(up) * (1 - wheel.leverage));
    const double traction = wheel.grip * tyre.load * LongitudinalShare;
    tyre.drive = std::clamp(wheel.motorTorque / wheel.radius * seconds, -traction, traction);
    body.applyImpulse(tyre.forward * tyre.drive, tyre.lever);
}

void WheelSolver::Grip(Tyre& tyre)
{
    const Wheel& wheel = *tyre.wheel;
    const double limit = wheel.grip * tyre.load;
    if (limit <= 0)
        return;

    const double rolling = body.getVelocityInLocalPoint(tyre.lever).dot(tyre.forward);
    const double braking =
        std::min(wheel.brakeTorque / wheel.radius * seconds, limit * LongitudinalShare);
    // The clamp holds the step's total, not this round's change, so a later round can take back
    // what an earlier one gave.
    const double brake =
        std::clamp(tyre.brake - rolling / Response(tyre.lever, tyre.forward), -braking, braking);
    body.applyImpulse(tyre.forward * (brake - tyre.brake), tyre.lever);
    tyre.brake = brake;

    // A rolling tyre gives a little under a side load; a standing one does not.
    const double give = PeakSlip * std::abs(rolling) / limit;
    const double sliding = body.getVelocityInLocalPoint(tyre.lever).dot(tyre.side);
    const double along = tyre.drive + tyre.brake;
    // Both directions share one circle of grip: with a limit of 1000 and 850 spent along, about
    // 527 is left for the side.
    const double spare = std::sqrt(std::max(limit * limit - along * along, 0.0));
    const double cornering =
        std::clamp(tyre.cornering -
                       (sliding + give * tyre.cornering) / (Response(tyre.lever, tyre.side) + give),
                   -spare, spare);
    body.applyImpulse(tyre.side * (cornering - tyre.cornering), tyre.lever);
    tyre.cornering = cornering;
}

void WheelSolver::Roll(Wheel& wheel, double metresPerSecond) const
{
    const double radiansPerSecond = metresPerSecond / wheel.radius;
    wheel.rpm = float(radiansPerSecond * 60 / SIMD_2_PI);
    wheel.rolledDegrees =
        float(std::fmod(wheel.rolledDegrees + btDegrees(radiansPerSecond * seconds), 360));
}

double WheelSolver::Response(const btVector3& lever, const btVector3& axis) const
{
    return body.computeImpulseDenominator(body.getCenterOfMassPosition() + lever, axis);
}

} // namespace Zolvan
