#pragma once

#include "engine/net/internal/PoseSample.h"

#include <vector>

namespace Zolvan {

/// Turns the samples that a follower receives into smooth motion. It plays them back late enough
/// to ride out one lost sample, and coasts for a moment when more are lost.
class PosePlayback {
public:
    /// `current` is where the object stands here. False for a sample older than one already taken.
    bool Add(PoseSample sample, const Pose& current, double now);
    /// The pose for this frame; nothing while the object rests, so that it may be placed locally.
    std::optional<Pose> Advance(double now);
    bool Playing() const { return !samples.empty(); }
    void Clear() { samples.clear(); }

private:
    double WantedDelay() const;
    Pose Coast(double time) const;

    /// Oldest first. The first is at or before the playback time.
    std::vector<PoseSample> samples;
    double newestTime = -1;
    double lastAdvance = 0;
    /// Seconds: smoothed travel time of a sample, smoothed time between two, and how late we play.
    std::optional<double> lag;
    double spacing = 1.0 / 20;
    double delay = 0;
};

} // namespace Zolvan
