#pragma once

#include "game/characters/body/HumanJoints.h"

namespace Zolvan {

/// Tucks a posed figure's limbs while it is in the air, and crouches it as it lands.
class HumanJumpMotion {
public:
    explicit HumanJumpMotion(SceneObject& visual);

    /// `vertical` is in metres a second. `suppressed` forgets the jump and changes no joint.
    void Apply(bool grounded, float vertical, bool suppressed, float seconds);
    void Reset();

    /// The weight of the air pose, 0..1.
    float AirBlend() const { return airBlend; }

    /// Whether feet at that point stand on the ground, for figures that have no motor here.
    static bool GroundBelow(Vec3 position);

private:
    void PoseInAir(float vertical) const;
    void PoseLanding() const;

    Ref<SceneObject> root;
    HumanJoints joints;
    bool wasAirborne = false;
    float airTime = 0;
    float landing = 0; ///< Seconds left of the crouch.
    float airBlend = 0;
};

} // namespace Zolvan
