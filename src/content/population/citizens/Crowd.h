#pragma once

#include "content/people/Citizens.h"
#include "engine/core/Random.h"
#include "engine/core/Rect.h"

#include <span>

namespace Zolvan {

class AmbientDistrict;

/// A straight street, in whose frame people are placed.
struct Street {
    Vec2 from;
    Vec2 to;

    /// `aside` is metres to the right.
    Vec2 At(float along, float aside) const
    {
        const Vec2 ahead = (to - from).Normalized();
        return from + ahead * along + Vec2{ahead.y, -ahead.x} * aside;
    }
};

/// Fills one district with citizens on the ground. It numbers them and varies their gender, pace
/// and temper, the same way on every process.
class Crowd {
public:
    /// Holds for those who are added from here on.
    std::string name;
    ResidentSchedule schedule = ResidentSchedule::Always;
    bool disturbable = true;
    float floor = 0; ///< The pavement's height above the land.

    /// `block` sets aside the numbers from 1000 times it; no two crowds may share one.
    Crowd(SceneObject& parent, std::string districtName, int block);

    AmbientDistrict& District() const { return district; }
    Vec3 Ground(Vec2 point) const;

    /// The next citizen's plan, for a caller that changes it before `Add`.
    CitizenPlan Next(AmbientActivity activity, std::span<const Vec2> path);
    /// Named after `name` and its number unless it has a name of its own.
    AmbientCitizen& Add(const CitizenPlan& plan, float yaw = 0, std::string ownName = {});

    void Walker(std::span<const Vec2> path);
    /// Each in a lane of its own, up and down the longer side of the area.
    void Walkers(int count, Rect area);
    /// Over stretches between `along.x` and `along.y`, on both sides of the street in turn.
    void Walkers(int count, const Street& street, Vec2 along, Vec2 aside);

    AmbientCitizen& Standing(AmbientActivity activity, Vec2 point, float yaw,
                             std::string ownName = {});
    /// In a ring, facing its middle.
    void Company(Vec2 middle, std::initializer_list<AmbientActivity> activities);

private:
    AmbientDistrict& district;
    Random random;
    int number;
};

} // namespace Zolvan
