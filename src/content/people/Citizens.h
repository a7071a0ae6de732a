#pragma once

#include "content/people/Humanoid.h"
#include "game/population/citizens/AmbientCitizen.h"

namespace Zolvan {

struct CitizenPlan {
    /// The citizen's `phase`, and its `stableId` when it is disturbable. It picks the garment
    /// (modulo 16) and the face.
    int number = 0;
    Attire attire;
    AmbientActivity activity = AmbientActivity::Walk;
    ResidentSchedule schedule = ResidentSchedule::Always;
    /// In world space. Without one the citizen stays wherever its object is put.
    std::vector<Vec3> route;
    float speed = 1.15f;
    float pause = 2;
    /// Adds an `NpcActor` and its hitbox; `number` must then be unique in the city and not 0.
    /// Districts use the numbers from 1000 on.
    bool disturbable = false;
    bool bold = false;
    bool backpack = false;
};

/// Gives `root` the behaviour of a citizen, for a rig that is there already.
AmbientCitizen& AnimateAsCitizen(SceneObject& root, SceneObject& visual, const CitizenPlan& plan);

/// Makes `root` a citizen, with the rig "Visual" and whatever its activity needs in hand.
AmbientCitizen& BuildCitizen(SceneObject& root, const CitizenPlan& plan);

/// The same on a new child, at a local position.
AmbientCitizen& AddCitizen(SceneObject& parent, std::string name, Vec3 position, float yaw,
                           const CitizenPlan& plan);

} // namespace Zolvan
