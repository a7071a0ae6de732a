/*
 * Turns a chain of platforms into a track and a repeating round trip, and answers from a time
 * alone where a train is and when it next calls. The constructor lays the track and fixes a run
 * for each gap between stations. The trip is then counted in steps, each a stop followed by a run,
 * out to the last station and back. Evaluate and Arrival both reduce the time to a phase of that
 * cycle and walk the steps.
 */
#include "game/population/transit/MetroTimetable.h"

#include <algorithm>
#include <stdexcept>

namespace Zolvan {
namespace {

/// The track is straight this far on each side of a platform's middle.
constexpr float StraightRun = 70;
constexpr int CurveSteps = 100;

constexpr float DoorDelay = 0.5f;
constexpr float DoorSeconds = 1.1f;
// The doors are fully open after 0.5 + 1.1 = 1.6 s, so a wait that ends here finds them open.
constexpr float OpenAfter = 1.7f;
/// With less of the stop left than this, a train no longer counts as there.
constexpr float LastCallSeconds = 2;

Vec3 Bezier(Vec3 a, Vec3 b, Vec3 c, Vec3 d, float t)
{
    const Vec3 middle = Lerp(b, c, t);
    return Lerp(Lerp(Lerp(a, b, t), middle, t), Lerp(middle, Lerp(c, d, t), t), t);
}

} // namespace

MetroTimetable::MetroTimetable(std::span<const Pose> platforms)
{
    if (platforms.size() < 2)
        throw std::invalid_argument("A metro line needs two stations.");

    track.Append(platforms.front().position);
    stops.push_back(0);
    for (size_t station = 1; station < platforms.size(); ++station) {
        Connect(platforms[station - 1], platforms[station]);
        // The gap is measured from the previous stop, so it must be added before the new stop is.
        gaps.emplace_back(Length() - stops.back(), Speed, Acceleration);
        stops.push_back(Length());
        // Every gap is run once each way, with one stop before each run. An end station thus gets
        // one stop in a cycle and an inner one two.
        cycle += 2 * (gaps.back().Seconds() + Dwell);
    }
}

int MetroTimetable::StopAt(int step) const
{
    // With three stations there are four steps, from stations 0, 1, 2 and 1. Step 4 gives 0 again,
    // so asking for the step after the last one is valid.
    return step < std::ssize(stops) ? step : StepCount() - step;
}

Pose MetroTimetable::Sample(float distance, int train) const
{
    const float onTrack = Math::Clamp(distance, 0, Length());
    const Pose middle{Point(onTrack), Quat::LookRotation(Point(onTrack + 1) - Point(onTrack - 1))};
    // What lies beyond the track is added straight ahead or behind: at the first station the car
    // at -18 m stands 18 m behind the track's first point.
    return {middle.ToWorld({train == 0 ? -Lane : Lane, 0, distance - onTrack}), middle.rotation};
}

MetroPose MetroTimetable::Evaluate(double time, int train, float carOffset) const
{
    float elapsed = Phase(time, train);
    int step = 0;
    // The last step is never subtracted, so a phase that rounding pushes past the end stays in
    // that run, which then holds at its end.
    for (; step + 1 < StepCount() && elapsed >= Dwell + Gap(step).Seconds(); ++step)
        elapsed -= Dwell + Gap(step).Seconds();

    MetroPose pose{.station = StopAt(step), .next = StopAt(step + 1)};
    pose.distance = stops[pose.station];
    if (elapsed < Dwell) {
        // In a 20 s stop the doors open from 0.5 to 1.6 s and close from 18.4 to 19.5 s, so they
        // are shut whenever the train moves.
        pose.doors = Math::Ease((elapsed - DoorDelay) / DoorSeconds) *
                     Math::Ease((Dwell - DoorDelay - elapsed) / DoorSeconds);
    } else {
        const LegProfile::Progress progress = Gap(step).At(elapsed - Dwell);
        pose.distance += pose.station < pose.next ? progress.travelled : -progress.travelled;
        pose.speed = progress.speed;
    }

    // Only the placement takes the car's offset; the pose's distance stays that of the middle car.
    const Pose car = Sample(pose.distance + carOffset, train);
    pose.position = car.position;
    pose.rotation = car.rotation;
    return pose;
}

MetroArrival MetroTimetable::Arrival(double time, int station, int train) const
{
    const float phase = Phase(time, train);
    // Every real wait is shorter than a full cycle, so this stands only if no step starts from the
    // station.
    MetroArrival soonest{cycle, station};
    float arrives = 0;
    for (int step = 0; step < StepCount(); ++step) {
        const bool there = phase >= arrives && phase < arrives + Dwell - LastCallSeconds;
        // A train about to leave counts as its next visit: 19 s into a stop, this step's wait is
        // the cycle less 17.3 s. An inner station also has a step in the other direction, and the
        // shorter wait wins.
        const float wait = there ? 0 : Math::Repeat(arrives + OpenAfter - phase, cycle);
        if (StopAt(step) == station && wait < soonest.seconds)
            soonest = {wait, StopAt(step + 1)};
        arrives += Dwell + Gap(step).Seconds();
    }
    return soonest;
}

void MetroTimetable::Connect(const Pose& from, const Pose& to)
{
    const Vec3 leaves = from.ToWorld(Vec3::Forward * StraightRun);
    const Vec3 enters = to.ToWorld(Vec3::Back * StraightRun);
    const float handle = 0.33f * Distance(leaves, enters);
    // The curve's first point also ends the straight run from the platform before, and its handles
    // follow the platforms' directions, so the track has no kink there.
    for (int step = 0; step <= CurveSteps; ++step)
        track.Append(Bezier(leaves, leaves + from.Forward() * handle,
                            enters - to.Forward() * handle, enters,
                            static_cast<float>(step) / CurveSteps));
    track.Append(to.position);
}

const LegProfile& MetroTimetable::Gap(int step) const
{
    // Both directions share a run: stations 1 to 2 and 2 to 1 use gap 1.
    return gaps[std::min(StopAt(step), StopAt(step + 1))];
}

float MetroTimetable::Phase(double time, int train) const
{
    // The time is reduced as a double first, because a large clock value would lose its fractions
    // in a float.
    return static_cast<float>(Math::Repeat(time + 0.5 * cycle * train, cycle));
}

} // namespace Zolvan
