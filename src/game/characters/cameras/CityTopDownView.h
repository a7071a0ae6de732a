#pragma once

#include "engine/scene/Component.h"
#include "game/shared/LateStage.h"

namespace Zolvan {

class Camera;
class ComicOutlineEffect;
class NetworkPlayer;
class TopDownFollowCamera;

/// Shows the owner's world from above, and hands over to the third-person camera in the metro.
/// It does nothing until it is bound.
class CityTopDownView final : public Component {
public:
    /// Whether the point lies in the box of a metro station.
    static bool InStation(Vec3 position);

    void Bind(const Ref<NetworkPlayer>& owner);

    bool WorldViewActive() const { return worldViewActive; }
    const Ref<TopDownFollowCamera>& Follow() const { return follow; }

private:
    void OnDisabled() override;
    void OnLate() override { Refresh(); }
    int LateOrder() const override { return LateStage::Camera - 1; }

    void Refresh();
    void Track(bool resumed);

    Ref<NetworkPlayer> player;
    Ref<Camera> view;
    Ref<TopDownFollowCamera> follow;
    Ref<ComicOutlineEffect> outline;
    Ref<SceneObject> lastTarget;
    Vec3 lastPosition;
    bool worldViewActive = false;
};

} // namespace Zolvan
