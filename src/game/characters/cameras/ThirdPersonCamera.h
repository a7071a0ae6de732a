#pragma once

#include "engine/physics/LayerMask.h"
#include "engine/scene/Component.h"
#include "game/shared/LateStage.h"

#include <vector>

namespace Zolvan {

class NetworkPlayer;
class Renderer;
class TouchLookArea;

/// The orbit camera of a player on foot, on a bus or on the metro. Angles are in degrees.
class ThirdPersonCamera final : public Component {
public:
    /// On the layer "Player", which never blocks the view.
    Ref<SceneObject> target;
    Ref<TouchLookArea> lookInput;
    Vec3 pivotOffset{0, 1.5f, 0};
    float distance = 4;
    /// The turn for a drag across the screen's shorter side.
    float sensitivity = 180;
    float initialPitch = 15;
    float minPitch = -30;
    float maxPitch = 65;
    float collisionRadius = 0.25f;
    float collisionPadding = 0.05f;
    /// How fast the camera moves back out once it is free, in m/s.
    float returnSpeed = 5;
    LayerMask obstacleMask = AllLayers;

    /// Back behind the target.
    void ResetView();
    /// Round the target, clockwise from above.
    void Turn(float degrees);
    /// For the next half second the camera glides from where it is instead of jumping.
    void BlendFromCurrent();
    /// The wider framing of the open city.
    void ConfigureCityView();

private:
    friend struct TestAccess;

    struct Framing {
        Vec3 pivot;
        float distance;
        /// The boom sinks no lower: from there on only the view tilts up.
        float lowestPitch = -90;
    };

    void OnCreated() override;
    void OnEnabled() override { ResetView(); }
    void OnDisabled() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::Camera; }

    Framing CurrentFraming() const;
    void ShowFigure(bool shown);

    Ref<NetworkPlayer> player;
    std::vector<Ref<Renderer>> hiddenFigure;
    float yaw = 0;
    float pitch = 0;
    float currentDistance = 0;
    double transitionUntil = 0;
    bool configured = false;
};

} // namespace Zolvan
