#pragma once

#include "engine/scene/Component.h"
#include "game/shared/LateStage.h"

namespace Zolvan {

class TouchLookArea;
class VehicleSeat;

/// The driver's orbit camera. Left alone at speed, it swings back behind the vehicle.
class VehicleCameraController final : public Component {
public:
    float distance = 7;
    /// Of the pivot, above the seat's camera target.
    float height = 1.1f;
    /// Degrees for a drag across the screen's shorter side.
    float sensitivity = 170;
    float minimumPitch = -8;
    float maximumPitch = 55;

    void Bind(const Ref<VehicleSeat>& driven, const Ref<TouchLookArea>& lookArea);

private:
    void OnLate() override;
    int LateOrder() const override { return LateStage::Camera; }

    void Orbit();
    bool OnTwoWheeler() const;

    Ref<VehicleSeat> seat;
    Ref<TouchLookArea> look;
    float yaw = 0;
    float pitch = 0;
    float yawVelocity = 0;
    float clearance = 0;
    double lastLook = 0;
    Vec3 smoothedPivot;
};

} // namespace Zolvan
