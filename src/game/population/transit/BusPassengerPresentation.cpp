/*
 * Advances a player's bus and metro rides each frame and, late in the frame, bends the joints into
 * a seated pose for as long as a ride lasts.
 */
#include "game/population/transit/BusPassengerPresentation.h"

#include "game/session/player/NetworkPlayer.h"

namespace Zolvan {

void BusPassengerPresentation::OnCreated()
{
    player = Get<NetworkPlayer>();
    visual = Object().Find("Visual");
    if (visual)
        joints.FindJoints(*visual);
}

void BusPassengerPresentation::OnFrame()
{
    player->ServerBusTick();
    player->FollowBus();
    player->ServerMetroTick();
    player->FollowMetro();
}

void BusPassengerPresentation::OnLate()
{
    if (!visual)
        return;
    // The exchange keeps the previous answer, so the limbs are reset once, in the frame the ride
    // ends. Doing it in every frame would overwrite the gait.
    const bool wasSeated = std::exchange(seated, player->InBus() || player->InMetroRide());
    if (!seated) {
        if (wasSeated)
            Sit(0);
        return;
    }

    // Once more, so that nothing else in the frame has the last word on where the rider is.
    player->FollowBus();
    player->FollowMetro();
    visual->SetLocalRotation(Quat::Identity);
    Sit(1);
}

void BusPassengerPresentation::Sit(float weight) const
{
    const auto pitch = [weight](const Ref<SceneObject>& left, const Ref<SceneObject>& right,
                                float degrees) {
        SetJoint(left, {degrees * weight, 0, 0});
        SetJoint(right, {degrees * weight, 0, 0});
    };
    // Legs and knees turn by opposite angles, so the thighs point forward while the shins still
    // hang straight down.
    pitch(joints.leftLeg, joints.rightLeg, -85);
    pitch(joints.leftKnee, joints.rightKnee, 85);
    pitch(joints.leftArm, joints.rightArm, -22);
    pitch(joints.leftElbow, joints.rightElbow, -65);
}

} // namespace Zolvan
