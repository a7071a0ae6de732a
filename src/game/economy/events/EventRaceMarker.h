#pragma once

#include "engine/scene/Component.h"
#include "game/shared/LateStage.h"

namespace Zolvan {

class NetworkPlayer;
class WorldText;

/// The ring on the next checkpoint of the owner's sprint. It moves its own object there.
class EventRaceMarker final : public Component {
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
