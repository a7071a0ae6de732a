#pragma once

#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

class CharacterVisual;
class CityAnimal;
class NaturalAnimalPresentation;
class SkinRenderer;
struct NaturalAnimalModel;

/// How the player, the residents and the animals look and move, and what the graphics presets and
/// the HUD's panels do.
class MotionSmokeTest final : public SmokeTest {
    Routine Script() override;
    Routine Join();

    // The city
    void CheckNamesAndProps();
    void CheckRoadDecals();
    Routine VisitStreet();
    Routine VisitRiver();

    // MotionPeople.cpp
    void CheckBody();
    void CheckWardrobe();
    void CheckFace();
    Routine BrowseCreatorFaces();
    Routine WatchIdleFace();
    Routine TakePortraits();
    void CheckResidentsPresent();
    void CheckResidentLooks();

    // MotionGait.cpp
    Routine WalkByJoystick();
    Routine Punch();

    // MotionAnimals.cpp
    Routine AnimalChecks();
    void CheckAnimal(const NaturalAnimalModel& model);
    void CheckAnimalPoses(const NaturalAnimalPresentation& presentation, const SkinRenderer& skin,
                          Vec3 viewer, const std::string& kind);
    void CheckFlight(CityAnimal& pigeon, Vec3 ground);

    // MotionControls.cpp
    Routine ChooseGraphics();
    Routine LoadEmptyWorld();
    void CheckPanelsLeaveNoTrace();
    bool CentreDotHidden() const;

    Ref<CharacterVisual> visual;
    Ref<SceneObject> root; ///< The visual's object.
};

} // namespace Zolvan
