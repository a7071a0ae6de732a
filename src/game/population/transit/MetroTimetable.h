#pragma once

#include "engine/core/Pose.h"
#include "game/population/Polyline.h"
#include "game/population/transit/LegProfile.h"
#include "game/population/transit/MetroPose.h"

#include <span>

namespace Zolvan {

/// The track through a chain of stations, and two trains that shuttle along it half a cycle apart,
/// each on its own side of the platforms.
class MetroTimetable {
public:
    static constexpr float Dwell = 20;
    static constexpr float Speed = 17;
    static constexpr float Acceleration = 1.25f;
    /// From the middle of the track to a train, in metres.
    static constexpr float Lane = 6.9f;

    /// Each platform faces along the track. Throws for fewer than two.
    explicit MetroTimetable(std::span<const Pose> platforms);

    float Length() const { return track.Length(); }
    float Cycle() const { return cycle; }
    float StopDistance(int station) const { return stops.at(station); }

    /// The station that a step of the round trip starts from.
    int StopAt(int step) const;

    /// On the middle of the track, which ends at the end stations.
    Vec3 Point(float distance) const { return track.PointAt(distance); }
    /// On a train's lane, which runs straight on past the ends.
    Pose Sample(float distance, int train) const;

    /// `carOffset` is metres along the track from the middle car.
    MetroPose Evaluate(double time, int train, float carOffset = 0) const;
    MetroArrival Arrival(double time, int station, int train) const;

private:
    void Connect(const Pose& from, const Pose& to);
    int StepCount() const { return 2 * static_cast<int>(gaps.size()); }
    const LegProfile& Gap(int step) const;
    float Phase(double time, int train) const;

    Polyline track;
    std::vector<float> stops;
    std::vector<LegProfile> gaps;
    float cycle = 0;
};

} // namespace Zolvan
