#pragma once

#include "engine/scene/Component.h"
#include "game/population/transit/BusPose.h"

namespace Zolvan {

/// Shows one bus at the pose that its fleet gives it. The origin is on the road.
class CityBusVisual final : public Component {
public:
    static constexpr int Capacity = 10;
    static constexpr Vec3 BoardingOffset{1.8, 1.2, 3.8};
    static constexpr float WheelRadius = 0.49f;

    Ref<SceneObject> visual;
    /// Optional: what makes it solid, from the time that it is first placed on its route.
    Ref<SceneObject> hull;
    /// The edge of the hull. It comes out in front as the bus gathers speed, so that whatever
    /// stands there goes aside.
    Ref<SceneObject> bow;
    std::vector<Ref<SceneObject>> wheels;
    /// The two leaves of a door follow each other, the rear one first.
    std::vector<Ref<SceneObject>> doors;
    std::vector<Vec3> closedDoorPositions;
    Ref<SceneObject> brakeLamps;

    /// Where a rider's root goes, in the bus's frame.
    static Vec3 SeatOffset(int seat);

    /// A hidden bus is placed all the same.
    void Apply(const BusPose& pose, bool visible);
    const BusPose& LastPose() const { return lastPose; }

private:
    void MoveHull();

    BusPose lastPose;
};

} // namespace Zolvan
