#pragma once

#include "engine/scene/Routine.h"

namespace Zolvan {

/// What the frames of a stretch of time cost.
struct FrameMetrics {
    float framesPerSecond = 0;
    float longestFrameMs = 0;
    /// Means over the frames; -1 without a graphics device.
    int64_t drawCalls = -1;
    int64_t triangles = -1;
    /// The most bytes that the main thread allocated in one frame.
    int64_t mostAllocated = 0;

    /// Watches that many unscaled seconds, from the next frame on.
    static Task<FrameMetrics> Sample(double seconds);
};

} // namespace Zolvan
