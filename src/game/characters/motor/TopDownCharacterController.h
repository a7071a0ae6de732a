#pragma once

#include "engine/scene/Component.h"
#include <optional>

namespace Zolvan {

class Camera;
class Walker;

/// Walks a character that is seen from above along the world's axes. It needs only a `Walker`
/// beside it: for scenes without a networked player.
class TopDownCharacterController final : public Component {
public:
    float MoveSpeed = 5;
    float TurnSpeed = 720; ///< Degrees a second.
    float Gravity = -25;
    float GroundStickSpeed = 2;
    float TerminalFallSpeed = 50;
    bool AimWithMouse = false;
    Ref<Camera> AimCamera; ///< The main camera when empty.
    float AimPlaneHeight = 0;

    /// The level direction to the point under the cursor.
    std::optional<Vec3> TryGetMouseDirection() const;

private:
    void OnCreated() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnLate() override;

    bool CanMove() const;

    Ref<Walker> controller;
    Vec3 movement;
    float verticalSpeed = 0;
};

} // namespace Zolvan
