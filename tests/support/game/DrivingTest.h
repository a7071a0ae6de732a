/*
 * Puts one vehicle on level ground in a hosted game and lets a test seat the player, feed driving
 * input and wait for a speed. The constructor lays the ground and hosts; Park then fills vehicle,
 * seat and physics, which the other helpers go through, so it has to come first. Places are given
 * to Park and read back by At relative to Field.
 */
#pragma once

#include "content/vehicles/VehicleTemplates.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "support/Obstacles.h"
#include "support/game/GameTest.h"

namespace Zolvan {

/// A hosted player and a vehicle that faces +z on a wide, level field.
class DrivingTest : public GameTest {
protected:
    static constexpr Vec3 Field{3000, 0, 3000};

    DrivingTest()
    {
        ground = AddGround(Field);
        Host();
    }

    void Park(std::string_view name, Vec3 place = {})
    {
        auto& marker = SceneObject::Create("Marker").Add<VehicleSpawnPoint>();
        marker.stableId = "test";
        marker.Object().SetPosition(Field + place);
        SceneObject& object =
            Resources::Require<ObjectTemplate>(name)->Instantiate(marker.Object().WorldPose());
        vehicle = object.Require<NetworkVehicle>();
        vehicle->InitializeSpawn(marker);
        network->Server().Spawn(object);
        seat = vehicle->Seat();
        physics = vehicle->Physics();
    }

    /// From the driver's side, or wherever is given in the vehicle's frame.
    bool TryEnter(Vec3 from = {-1.8, 0, 0.1})
    {
        // The point is turned into world space before Place runs the game for 0.35 s. The player
        // is set to yaw 0, whichever way the vehicle faces.
        Place(vehicle->Object().PointToWorld(from));
        return seat->TryInteractOnServer(*player->interactor);
    }

    /// The input takes its whole way, through the network, to the wheels.
    void Drive(const VehicleInputState& input, double seconds = 0)
    {
        // Both values stay set after the call, so a following Reaches waits with this input still
        // applied.
        Own<VehicleInputController>().TestOverride = true;
        Own<VehicleInputController>().TestInput = input;
        RunFor(seconds);
    }

    [[nodiscard]] bool Reaches(float kph, double seconds)
    {
        return RunUntil([&] { return physics->SpeedKph() > kph; }, seconds);
    }

    [[nodiscard]] bool Stops(double seconds)
    {
        // The stop input stays in force afterwards, so driving on takes another Drive.
        Drive(VehicleInputState::Stop);
        return RunUntil([&] { return physics->SpeedKph() < 0.1f; }, seconds);
    }

    Vec3 At() const { return vehicle->Position() - Field; }
    float Heading() const { return vehicle->Object().Forward().Yaw(); }

    Ref<Collider> ground;
    Ref<NetworkVehicle> vehicle;
    Ref<VehicleSeat> seat;
    Ref<VehiclePhysics> physics;
};

} // namespace Zolvan
