/*
 * Sums frame times and render counters over a stretch of frames, then turns the sums into means,
 * while keeping the worst frame's time and allocation.
 */
#include "scenarios/harness/FrameMetrics.h"

#include "engine/core/Clock.h"
#include "engine/core/Memory.h"
#include "engine/render/Graphics.h"

namespace Zolvan {

Task<FrameMetrics> FrameMetrics::Sample(double seconds)
{
    // Waits out the frame already under way, so that measuring starts at a frame boundary.
    co_await NextFrame();
    FrameMetrics metrics;
    AllocationMeter allocations;
    double elapsed = 0;
    int64_t frames = 0;
    int64_t drawCalls = 0;
    int64_t triangles = 0;
    while (elapsed < seconds) {
        co_await NextFrame();
        ++frames;
        elapsed += Clock::UnscaledDelta();
        drawCalls += Graphics::LastFrame().drawCalls;
        triangles += Graphics::LastFrame().triangles;
        metrics.longestFrameMs = std::max(metrics.longestFrameMs, Clock::UnscaledDelta() * 1000);
        metrics.mostAllocated = std::max(metrics.mostAllocated, allocations.Lap());
    }

    // 120 frames in 2 seconds give 60.
    metrics.framesPerSecond = float(frames / elapsed);
    if (Graphics::Available()) {
        metrics.drawCalls = drawCalls / frames;
        metrics.triangles = triangles / frames;
    }
    co_return metrics;
}

} // namespace Zolvan
