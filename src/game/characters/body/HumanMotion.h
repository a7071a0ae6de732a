#pragma once

#include "engine/core/Pose.h"
#include "game/characters/body/Gait.h"
#include "game/characters/body/HumanJoints.h"

#include <cmath>
#include <vector>

namespace Zolvan {

class HumanLocomotion;

/// What `HumanMotion` shows in one frame. The default is a neutral stand. Angles are in degrees.
struct HumanStride {
    float cycle = 0;
    float amount = 0;
    float speed = 0;
    float time = 0;       ///< Seconds; drives breathing, swaying and blinking.
    bool footwork = true; ///< Whether the feet roll, or stay as they are under the knees.
    float lookYaw = 0;
    float turn = 0;
    float nod = 0;
    float moveYaw = 0;

    static HumanStride Of(const HumanLocomotion& gait, float time);
};

/// Poses a humanoid figure without clips. Every pose is made from the rest pose that the
/// constructor saw, so nothing drifts when frames are skipped.
class HumanMotion {
public:
    /// Dresses the figure if it is not dressed yet. Arms and legs must exist.
    HumanMotion(SceneObject& root, const HumanJoints& joints);

    void Apply(HumanStride stride) const;

    /// For `HumanStride::time`, from a time since start. It wraps, and so stays precise for weeks.
    static float Time(double time) { return static_cast<float>(std::fmod(time, 10'000)); }

private:
    /// An object with its pose at rest. The object may be missing.
    struct Part {
        Ref<SceneObject> object;
        Pose rest;

        Part(Ref<SceneObject> found = {});
        Vec3 PositionAround(Vec3 pivot, Quat rotation) const;
        void RotateAround(Vec3 pivot, Quat rotation) const;
    };

    struct Arm {
        Part shoulder;
        Ref<SceneObject> elbow;
        Ref<SceneObject> wrist;
    };

    struct Leg {
        Part hip;
        Ref<SceneObject> knee;
        Ref<SceneObject> ankle;
        std::vector<Part> foot;
    };

    static Leg FindLeg(const Ref<SceneObject>& hip, const Ref<SceneObject>& knee);
    static void PoseLeg(const Leg& leg, Vec3 hip, const Gait::Foot& foot, float drop,
                        const HumanStride& stride);
    void PoseHead(const HumanStride& stride, Quat chestTurn, float sway) const;
    void PoseArms(const HumanStride& stride, Quat chestTurn, float breath) const;

    Part root;
    Part head;
    Ref<SceneObject> chest;
    Ref<SceneObject> eyelids[2];
    Arm leftArm;
    Arm rightArm;
    Leg leftLeg;
    Leg rightLeg;
    std::vector<Part> pelvis;
    std::vector<Part> torso;
};

} // namespace Zolvan
