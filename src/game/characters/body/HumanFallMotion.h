#pragma once

#include "engine/core/Quat.h"
#include "engine/core/Ref.h"

#include <array>

namespace Zolvan {

class SceneObject;

/// Takes a figure from whatever pose it has through a fall, and up again. The caller owns the
/// timing, and applies this after any other posing.
class HumanFallMotion {
public:
    explicit HumanFallMotion(SceneObject& root) : visual(root) {}

    /// The rotation of a faller, who turns from how it stood to `yaw` as it goes down.
    static Quat Facing(Quat standing, float yaw, float elapsed)
    {
        return Slerp(standing, Quat::FromYaw(yaw), Math::Ease(elapsed / 0.4f));
    }

    /// An odd variant falls to the other side.
    void Begin(int variant);

    /// `elapsed` is seconds since `Begin`. `recovery` is 0 while falling or lying, and runs to 1
    /// while getting up. `standing` is the visual's local position at rest. With `contact` the body
    /// is fitted to the ground afterwards.
    void Apply(float elapsed, float recovery, bool airborne, Vec3 standing, bool contact);

private:
    static constexpr size_t JointCount = 14;
    static constexpr float NeverLanded = -10;

    struct BodyPose {
        Quat root;
        std::array<Quat, JointCount> joints{};
    };

    BodyPose CurrentPose() const;
    BodyPose KeyPose(int key) const;
    void PoseFeet(float weight, float tuck, bool airborne) const;

    Ref<SceneObject> visual;
    std::array<Ref<SceneObject>, JointCount> joints;
    BodyPose entry; ///< Where the present blend started.
    BodyPose lastPose;
    float side = 1;
    float landedAt = NeverLanded;
    bool inFlight = false;
};

} // namespace Zolvan
