/*
 * Buffers received samples and plays them back a little in the past, at `now - delay`. `Add`
 * filters them and keeps smoothed estimates of travel time and spacing; from these `WantedDelay`
 * derives the delay that `Advance` steers towards, once a frame. `Advance` then blends the two
 * samples around the playback time, or coasts past the last one, and empties the buffer once
 * motion has ended.
 */
#include "engine/net/internal/PosePlayback.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr double Smoothing = 0.1;
constexpr double JitterMarginSeconds = 0.02;
constexpr double LongestSpacingSeconds = 0.25;
constexpr double LongestCoastSeconds = 0.2;
/// The playback speeds up or slows down by at most this share to reach the wanted delay.
constexpr double DelaySlew = 0.05;
/// A delay that is off by more is corrected at once.
constexpr double DelaySnapSeconds = 0.5;
/// No vehicle covers this between two samples.
constexpr float JumpMetres = 30;
constexpr size_t MostSamples = 64;

} // namespace

bool PosePlayback::Add(PoseSample sample, const Pose& current, double now)
{
    // A clock that was set back must not leave every later sample looking old.
    if (newestTime > now + 1)
        newestTime = -1;
    if (sample.time < newestTime && !sample.teleport)
        return false;

    const bool continues = !samples.empty() && !samples.back().resting;
    if (continues && sample.time > newestTime)
        spacing +=
            (std::min(sample.time - newestTime, LongestSpacingSeconds) - spacing) * Smoothing;
    newestTime = std::max(newestTime, sample.time);
    const double travel = now - sample.time;
    // After a rest the average starts afresh from this sample's own travel time.
    lag = lag && continues ? *lag + (travel - *lag) * Smoothing : travel;

    const Vec3 from = samples.empty() ? current.position : samples.back().pose.position;
    if (sample.teleport || Distance(from, sample.pose.position) > JumpMetres) {
        samples.assign(1, sample);
        delay = WantedDelay();
        return true;
    }

    if (samples.empty())
        delay = WantedDelay();
    // Motion after a rest begins one spacing before its first sample, or the object would creep
    // over the whole pause. With a spacing of 0.05 s, a sample at 10.00 gets a start at 9.95.
    if (!continues && (samples.empty() || samples.back().time < sample.time - spacing)) {
        const Pose start = samples.empty() ? current : samples.back().pose;
        samples.push_back({start, sample.time - spacing});
    }
    if (samples.size() >= MostSamples)
        samples.erase(samples.begin());
    samples.push_back(sample);
    return true;
}

std::optional<Pose> PosePlayback::Advance(double now)
{
    const double elapsed = std::clamp(now - std::exchange(lastAdvance, now), 0.0, 0.1);
    if (samples.empty())
        return std::nullopt;

    const double error = WantedDelay() - delay;
    const double limit = std::abs(error) > DelaySnapSeconds ? std::abs(error) : elapsed * DelaySlew;
    delay += std::clamp(error, -limit, limit);
    const double time = now - delay;

    // Two are kept even when both are past, because `Coast` takes its speed from them.
    while (samples.size() > 2 && samples[1].time <= time)
        samples.erase(samples.begin());
    if (samples.size() == 1 || time >= samples.back().time) {
        const PoseSample& last = samples.back();
        if (!last.resting && time < last.time + 2 * LongestCoastSeconds)
            return Coast(time);
        // The final pose goes out once; the next call finds nothing to play.
        const Pose pose = last.pose;
        samples.clear();
        return pose;
    }

    const PoseSample& a = samples[0];
    const PoseSample& b = samples[1];
    const auto share = static_cast<float>((time - a.time) / std::max(b.time - a.time, 1e-3));
    return Pose{Lerp(a.pose.position, b.pose.position, share),
                Slerp(a.pose.rotation, b.pose.rotation, share)};
}

double PosePlayback::WantedDelay() const
{
    // With a lag of 0.04 s and a spacing of 0.05 s this is 0.16 s.
    return lag.value_or(0) + 2 * spacing + JitterMarginSeconds;
}

Pose PosePlayback::Coast(double time) const
{
    const PoseSample& last = samples.back();
    const PoseSample& before = samples.front();
    const double span = last.time - before.time;
    if (span < 0.01)
        return last.pose;
    // Samples 0.05 s apart, 0.1 s past the last: a share of 2, so two more steps of the same
    // length. After 0.2 s the position stands still.
    const auto share = static_cast<float>(std::min(time - last.time, LongestCoastSeconds) / span);
    return {last.pose.position + (last.pose.position - before.pose.position) * share,
            last.pose.rotation};
}

} // namespace Zolvan
