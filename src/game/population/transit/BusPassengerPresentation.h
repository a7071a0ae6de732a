#pragma once

#include "engine/scene/Component.h"
#include "game/characters/body/HumanJoints.h"

namespace Zolvan {

class NetworkPlayer;

/// Runs a player's bus and metro rides from frame to frame, and seats the body during them.
class BusPassengerPresentation final : public Component {
private:
    void OnCreated() override;
    void OnFrame() override;
    void OnLate() override;

    /// 1 sits, 0 hands the limbs back to the gait.
    void Sit(float weight) const;

    Ref<NetworkPlayer> player;
    Ref<SceneObject> visual;
    HumanJoints joints;
    bool seated = false;
};

} // namespace Zolvan
