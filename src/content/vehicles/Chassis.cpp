/*
 * Makes a model drivable by adding physics, wheels, a seat and lights to a template's root.
 * Chassis::AddTo runs the steps in order, and the helpers fill in the components. AddWheels turns
 * accelerations into torques and the mass on each wheel into springs, so that vehicles of
 * different mass behave alike. AddSeat also has AddRider build a hidden driver, whose limbs are
 * posed here once.
 */
#include "content/vehicles/Chassis.h"

#include "content/conflict/RoleProps.h"
#include "content/kit/Kit.h"
#include "content/people/Humanoid.h"
#include "engine/net/NetworkObject.h"
#include "engine/net/NetworkTransform.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/ScooterRiderPose.h"
#include "game/characters/vehicles/VehicleLighting.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/shared/Layers.h"

namespace Zolvan {

namespace {

// For each kilogram that a wheel carries.
constexpr float SpringRate = 35'000 / 300.0f;
// With a linear spring and damper, the damping ratio is 13.33 / (2 * sqrt(116.67)), about 0.62 at
// any mass, so changing one rate alone alters how the body settles.
constexpr float DamperRate = 4'000 / 300.0f;
constexpr float AntiRollRate = 4'500 / 300.0f;

constexpr float HandbrakeDeceleration = 0.8f;
constexpr float CoastingDeceleration = 1;
/// The rear tyres hold longer, so that a car pushed too hard runs wide instead of spinning.
constexpr float FrontGrip = 1.25f;
constexpr float RearGrip = 1.5f;
constexpr float TwoWheelerGrip = 3.5f;
constexpr float CenterOfMassHeight = 0.45f;

constexpr float HipHeight = 0.945f;
constexpr float Forearm = 0.25f;
constexpr float Shin = 0.43f;

void AddWheels(SceneObject& root, const Chassis& chassis, VehiclePhysics& physics)
{
    // There must be at least one wheel. 1200 kg on four wheels puts 300 kg on each, which gives a
    // spring of 35,000 and a damper of 4,000.
    const size_t count = chassis.wheels.size();
    const float load = chassis.mass / float(count);
    physics.twoWheeler = count == 2;
    physics.visuals = chassis.wheels;
    Vec3 middle;
    for (size_t index = 0; index < count; ++index) {
        const Vec3 hub = chassis.wheels[index]->LocalPosition();
        // Wheels are expected in pairs from the front, so index 3 at positive x becomes
        // Wheel1Right. A two-wheeler has Wheel0 and Wheel1.
        const std::string_view side = physics.twoWheeler ? "" : hub.x < 0 ? "Left" : "Right";
        auto& wheel =
            root.CreateChild(fmt::format("Wheel{}{}", physics.twoWheeler ? index : index / 2, side))
                .Add<Wheel>();
        wheel.radius = chassis.wheelRadius;
        wheel.spring = SpringRate * load;
        wheel.damper = DamperRate * load;
        wheel.grip = physics.twoWheeler      ? TwoWheelerGrip
                     : physics.Steers(index) ? FrontGrip
                                             : RearGrip;
        wheel.leverage = physics.twoWheeler ? 0 : 1;
        // At rest the hub hangs exactly where the model shows it.
        const float sag = -Physics::Gravity / SpringRate;
        // The load cancels out of the sag: at 9.81 m/s² it is about 8.4 cm for any mass. The mount
        // is raised by the travel that remains.
        wheel.Object().SetLocalPosition(hub + Vec3::Up * (wheel.travel - sag));
        physics.wheels.emplace_back(wheel);
        middle += hub / float(count);
    }
    physics.centerOfMass->SetLocalPosition(middle.WithY(CenterOfMassHeight));

    // Torque is mass times acceleration times radius: 1200 kg on wheels of 0.33 m need 396 N·m for
    // each m/s². At 4.8 m/s² that makes about 950 N·m for each of two driven wheels, and braking
    // at 5 m/s² takes 495 from each of four.
    const float torquePerAcceleration = chassis.mass * chassis.wheelRadius;
    physics.motorTorque =
        chassis.acceleration * torquePerAcceleration / (physics.twoWheeler ? 1 : 2);
    physics.brakeTorque = chassis.braking * torquePerAcceleration / float(count);
    physics.handbrakeTorque = HandbrakeDeceleration * torquePerAcceleration / 2;
    physics.rollingResistance = CoastingDeceleration * torquePerAcceleration / float(count);
    physics.antiRoll = AntiRollRate * load;
    if (physics.twoWheeler) {
        physics.lowSpeedSteer = 26;
        physics.highSpeedSteer = chassis.maxSpeedKph > 40 ? 2 : 9;
    }
}

SceneObject& AddRider(SceneObject& root, const RiderPosture& posture)
{
    SceneObject& holder = root.CreateChild("Rider");
    holder.SetActive(false);
    const Quat lean = Quat::Euler(posture.lean, 0, 0);
    SceneObject& figure = AddHumanoid(holder, "Visual", {});
    // Sets the figure back along its own leaning axis, so that the point HipHeight up it lands on
    // the hips. This comes before the limbs, because they reach for fixed points in the world.
    figure.SetLocalPose(posture.hips - lean * Vec3::Up * HipHeight, lean);
    for (const int side : {-1, 1}) {
        const auto reach = [&](std::string_view limb, const char* joint, Vec3 offset, float length,
                               Vec3 pole) {
            SceneObject& upper =
                *figure.Find(fmt::format("{}{}", side < 0 ? "left" : "right", limb));
            // Mirrors about the hips, not the vehicle's middle, so a driver who sits to the left
            // still reaches evenly to both sides.
            const Vec3 mirror{side, 1, 1};
            ScooterRiderPose::Limb(upper, *upper.Find(joint),
                                   root.PointToWorld(posture.hips + offset * mirror), length,
                                   root.DirectionToWorld(pole * mirror), false);
        };
        reach("Arm", "Elbow", posture.rightHand, Forearm, {0.6f, -1, -0.3f});
        reach("Leg", "Knee", posture.rightFoot, Shin, {0.25f, 0.6f, 1});
    }
    SceneObject& head = *figure.Find("HeadRig");
    // Takes back four fifths of the lean: at 20 degrees the head stays tilted by 4.
    head.SetLocalRotation(Quat::Euler(-posture.lean * 0.8f, 0, 0));
    for (const auto& hat : {RoleProps::PoliceCap(), RoleProps::FireHelmet()})
        Kit::AddMesh(head, hat->Name(), hat, Materials::Palette()).Object().SetActive(false);
    return holder;
}

void AddSeat(SceneObject& root, const Chassis& chassis)
{
    const Bounds& hull = chassis.hull;
    auto& seat = root.Add<VehicleSeat>();
    seat.vehicleName = chassis.vehicleName;
    seat.driverSeat =
        root.CreateChild("DriverSeat", chassis.rider.hips.Flat() + Vec3::Up * hull.min.y);
    seat.interactionPoint = root.CreateChild("InteractionPoint", {hull.min.x - 0.4f, 1, 0.1f});
    seat.cameraTarget = root.CreateChild("CameraTarget", Vec3::Up * (chassis.rider.hips.y + 0.55f));
    seat.exitPoints = {root.CreateChild("ExitLeft", {hull.min.x - 0.7f, 0, 0.1f}),
                       root.CreateChild("ExitRight", {hull.max.x + 0.7f, 0, 0.1f}),
                       root.CreateChild("ExitRear", {0, 0, hull.min.z - 0.9f})};
    seat.occupiedVisual = AddRider(root, chassis.rider);
}

void AddLights(SceneObject& root, const Chassis& chassis)
{
    auto& lighting = root.Add<VehicleLighting>();
    lighting.front = chassis.headlamps;
    lighting.rear = chassis.tailLamps;
    for (const auto& lamp : chassis.headlamps) {
        // From the lamp's own height the light would only graze the road.
        const Vec3 place = root.PointToLocal(lamp->Position()) + Vec3{0, 0.9, 0.1};
        // Tilted 5 degrees down: for a lamp 0.6 m up the beam starts at 1.5 m, and its axis meets
        // the road about 17 m ahead, well within the range.
        auto& beam = root.CreateChild("Beam", place, Quat::Euler(5, 0, 0)).Add<Light>();
        beam.kind = LightKind::Spot;
        beam.color = {1, 0.95f, 0.82f};
        beam.range = 48;
        beam.spotAngle = 56;
        beam.SetEnabled(false);
        lighting.beams.emplace_back(beam);
    }
}

} // namespace

// The root needs its name before the call, since the template name is read from it. The physics
// and its centre of mass must exist before AddWheels, which writes to both.
void Chassis::AddTo(SceneObject& root) const
{
    root.SetLayer(Layers::Vehicle);
    root.Add<NetworkObject>().templateName = root.Name();
    root.Add<NetworkTransform>();
    root.Add<RigidBody>().SetMass(mass);
    auto& box = root.Add<BoxCollider>();
    box.SetCenter(hull.Center());
    box.SetSize(hull.Size());

    auto& physics = root.Add<VehiclePhysics>();
    physics.maxSpeedKph = maxSpeedKph;
    // A vehicle without wheels keeps this centre; AddWheels moves it to the middle of the hubs, at
    // CenterOfMassHeight.
    physics.centerOfMass = root.CreateChild("CenterOfMass", hull.Center());
    if (!wheels.empty())
        AddWheels(root, *this, physics);
    root.Add<NetworkVehicle>();
    AddSeat(root, *this);
    AddLights(root, *this);
}

} // namespace Zolvan
