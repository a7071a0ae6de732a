#pragma once

#include "engine/scene/Component.h"
#include "game/shared/LateStage.h"

namespace Zolvan {

class NetworkPlayer;
class WorldText;

/// The beacon on the next point of the owner's work contract. It moves its own object there.
class WorkGoalMarker final : public Component {
public:
    void Initialize(NetworkPlayer& owner);
    bool Visible() const { return visual && visual->ActiveSelf(); }

private:
    void OnLate() override;
    int LateOrder() const override { return LateStage::Hud; }

    Ref<NetworkPlayer> player;
    Ref<SceneObject> visual;
    Ref<WorldText> label;
};

} // namespace Zolvan
