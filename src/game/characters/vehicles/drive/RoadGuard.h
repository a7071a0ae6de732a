#pragma once

#include "engine/core/Pose.h"
#include <optional>

namespace Zolvan {

class VehiclePhysics;

/// Keeps a land vehicle on the streamed world: it waits where the server has no road yet, and is
/// brought back when it has fallen through all the same.
class RoadGuard {
public:
    explicit RoadGuard(VehiclePhysics& vehicle) : vehicle(vehicle) {}

    bool Paused() const { return pausedFor.has_value(); }
    Vec3 LookAhead() const;
    int Recoveries() const { return recoveries; }

    /// Pauses or resumes as the road requires; true when this step may be simulated.
    bool Admit();
    void SetReady(bool ready);
    /// Once a step: remembers the last good place, or returns to it.
    void Watch(bool grounded);
    /// Resumes, and forgets the last good place.
    void Reset();

private:
    bool IsFreeGround(const Pose& pose) const;

    VehiclePhysics& vehicle;
    std::optional<Vec3> pausedFor; ///< The point ahead that it waits for.
    std::optional<Pose> safePose;
    float airborneSeconds = 0;
    int recoveries = 0;
};

} // namespace Zolvan
