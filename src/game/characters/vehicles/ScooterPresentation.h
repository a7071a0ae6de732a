#pragma once

#include "engine/scene/Component.h"
#include "game/characters/vehicles/ScooterRiderPose.h"
#include "game/shared/LateStage.h"
#include <optional>

namespace Zolvan {

class NetworkVehicle;

/// Turns a drivable scooter's handlebar with the steering and keeps its rider holding on.
class ScooterPresentation final : public Component {
public:
    Ref<SceneObject> handlebar;
    /// Optional. Its first child is a standing rig.
    Ref<SceneObject> rider;
    /// Optional; kept at the front wheel's hub.
    Ref<SceneObject> frontFork;

private:
    void OnCreated() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::BodyMotion; }

    Ref<NetworkVehicle> vehicle;
    std::optional<ScooterRiderPose> pose;
};

} // namespace Zolvan
