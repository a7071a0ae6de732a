#pragma once

#include "game/characters/body/HumanJoints.h"
#include "game/population/citizens/AmbientActivity.h"

/// What citizens do with their limbs on top of the gait. Times are in seconds.
namespace Zolvan::CitizenPoses {

/// How much of the conversation a talking citizen holds now, 0..1; at 0 it listens.
float TalkWeight(float time);

/// Leaves walkers and riders as they are.
void Activity(AmbientActivity activity, SceneObject& visual, const HumanJoints& joints, float time);

void Defiance(const HumanJoints& joints, float time);
void Gesture(const HumanJoints& joints, bool defiant, float time);

/// `thrust` is 1 as a punch lands and 0 on guard.
void RaisedFists(const HumanJoints& joints, float thrust);

} // namespace Zolvan::CitizenPoses
