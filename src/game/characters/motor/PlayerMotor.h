#pragma once

#include "engine/scene/Component.h"
#include "game/characters/motor/JumpTiming.h"

namespace Zolvan {

class Camera;
class MobileJoystick;
class NetworkCombat;
class NetworkHealth;
class NetworkLifestyle;
class NetworkPlayer;
class NetworkProgression;
class PlayerSwimming;
class Walker;

/// Walks, jumps and swims the local player's body by stick and keys. `NetworkPlayer` switches it;
/// switched off in mid-air, it first finishes the fall.
class PlayerMotor final : public Component {
public:
    Ref<MobileJoystick> movementInput;
    /// Input is relative to this object's facing.
    Ref<SceneObject> cameraTransform;
    float moveSpeed = 4;
    float turnSpeed = 540; ///< Degrees a second.
    float gravity = -25;
    float groundStickSpeed = 2;
    float terminalFallSpeed = 50;
    float jumpHeight = 0.9f;
    /// In the top-down view the right mouse button turns the body to the cursor.
    bool aimWithMouse = true;

    /// While set, `DevelopmentMovement` stands in for the stick and the keys.
    bool DevelopmentOverride = false;
    Vec2 DevelopmentMovement;

    bool Grounded() const;
    /// m/s, up.
    float VerticalSpeed() const { return verticalSpeed; }

    /// The player is in a state to jump, whether or not there is ground to jump from.
    bool JumpAllowed() const;
    bool CanJump() const;
    /// Returns `JumpAllowed`. The request lapses unless the jump can be made very soon.
    bool RequestJump();
    void ClearJumpRequest() { jump.Clear(); }

    void SetLocalControl(bool value);

private:
    void OnCreated() override;
    void OnDisabled() override;
    void OnFrame() override;

    /// In the air, with ground or water to come down to.
    bool Falling() const;
    Vec3 ReadMove(bool topDown) const;
    Vec3 Facing(Vec3 move, bool topDown) const;
    void Walk(Vec3 velocity);
    float InjuryFactor() const;
    float FitnessFactor() const;
    void Halt();

    Ref<Walker> controller;
    Ref<NetworkPlayer> player;
    Ref<NetworkProgression> progression;
    Ref<PlayerSwimming> swimming;
    Ref<NetworkLifestyle> lifestyle;
    Ref<NetworkHealth> health;
    Ref<NetworkCombat> combat;
    Ref<Camera> aimCamera;
    JumpTiming jump;
    float verticalSpeed = 0;
    bool localControlEnabled = true;
};

} // namespace Zolvan
