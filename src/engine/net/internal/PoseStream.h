#pragma once

#include "engine/net/internal/PosePlayback.h"

namespace Zolvan {

/// The working state of one `NetworkTransform`.
class PoseStream {
public:
    /// The last sample that this peer published or, on the server, accepted from the owner.
    PoseSample latest{.resting = true};
    /// The next sample is a teleport.
    bool teleportPending = false;
    PosePlayback playback;
};

} // namespace Zolvan
