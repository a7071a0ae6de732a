#pragma once

#include "game/characters/body/HumanLocomotion.h"
#include "game/characters/body/HumanMotion.h"
#include "game/characters/vehicles/ScooterRiderPose.h"
#include "game/characters/vehicles/ScooterWheelMotion.h"

#include <array>
#include <optional>

namespace Zolvan {

class AmbientCitizen;

/// Poses the rig of the citizen that owns it: the gait, then the activity, then the conversation.
class CitizenAnimator {
public:
    explicit CitizenAnimator(AmbientCitizen& owner);

    /// `glance` is the head's turn towards the viewer, in degrees.
    void Animate(float time, bool moving, float glance);

    /// Forgets all movement, for a citizen that was hidden or put somewhere else.
    void Rest();

private:
    void StepGait(bool moving, float seconds);
    void PoseConversation(float time) const;
    void SmoothArms(float seconds);
    void PoseOnScooter(bool moving);

    AmbientCitizen& citizen;
    HumanMotion motion;
    HumanLocomotion locomotion;
    bool animated = false; ///< In the frame before, so that the next three fields hold.
    Vec3 lastPosition;
    float lastYaw = 0;
    std::array<Quat, 4> armPose{};

    Ref<SceneObject> scooter;
    Ref<SceneObject> handlebar;
    std::optional<ScooterRiderPose> riderPose;
    ScooterWheelMotion wheelMotion;
};

} // namespace Zolvan
