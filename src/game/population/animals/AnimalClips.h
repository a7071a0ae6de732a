#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// A looping movement: for some joints, rotations spread evenly over its length.
struct AnimalClip {
    struct Track {
        Ref<SceneObject> joint;
        std::vector<Quat> keys;

        Quat At(double share) const;
    };

    float seconds = 1;
    std::vector<Track> tracks;
};

/// The two clips of a model that is animated by hand. They are sampled, never played.
class AnimalClips final : public Component {
public:
    /// Both have the same joints, in the same order.
    AnimalClip idle;
    AnimalClip walk;

    /// Times are in seconds and wrap.
    void Sample(double idleTime, double walkTime, float walkWeight) const;
};

} // namespace Zolvan
