#pragma once

#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

class Mesh;
class NetworkVehicle;
class VehicleLighting;

/// The cars carry their art, and still drive, light up and dent: the sedan, or the three models of
/// the fleet. A survey of frame times may follow the sedan.
class VehicleAppearanceSmokeTest final : public SmokeTest {
    Routine Script() override;
    Routine SignInOnPhone();

    Routine RunSedan();
    Routine CheckSedanArt();
    Routine DriveSedan();
    void CheckSharedBodies();

    Routine RunFleet();
    Routine ReviewModel(std::string id);
    Routine DriveModel(std::string id);

    const VehicleLighting& Lights() const;
    Routine Approach(Vec3 beside, std::string requestLabel, std::string readyLabel);
    Routine Board(std::string label);
    Routine Accelerate(double seconds, float metres, std::string label);
    Routine ProbeDents(std::string probeName, std::string dentLabel, std::string restoreLabel);
    Routine Capture(std::string name, Vec3 offset);

    // DeviceSurvey.cpp
    Routine Survey();

    Ref<NetworkVehicle> car;
};

} // namespace Zolvan
