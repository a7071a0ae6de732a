#include "game/population/transit/CityBusVisual.h"

#include "engine/physics/RigidBody.h"
#include "engine/scene/Objects.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float Rows[] = {2.1f, 1, -1.3f, -2.4f, -3.5f};
constexpr float DoorSwing = 0.14f;
constexpr float DoorSlide = 0.63f;
constexpr float BrakingBelow = 1.5f;
/// Half the width of a bus: all of its front is then behind the bow.
constexpr float BowReach = 1.25f;
/// From the middle of a bus to that of the longest vehicle at its bow.
constexpr float TouchReach = 11;

} // namespace

Vec3 CityBusVisual::SeatOffset(int seat)
{
    return {seat % 2 == 0 ? -0.73 : 0.73, 0.25,
            Rows[Math::Clamp(seat / 2, 0, std::size(Rows) - 1)]};
}

void CityBusVisual::Apply(const BusPose& pose, bool visible)
{
    lastPose = pose;
    Object().SetPose(pose.position, pose.rotation);
    if (hull)
        MoveHull();
    visual->SetActive(visible);
    if (!visible)
        return;

    const Quat roll = Quat::AngleAxis(Math::Degrees(pose.distance / WheelRadius), Vec3::Right);
    for (const Ref<SceneObject>& wheel : wheels)
        wheel->SetLocalRotation(roll);
    for (size_t leaf = 0; leaf < doors.size(); ++leaf) {
        const Vec3 opening{DoorSwing, 0, leaf % 2 == 0 ? -DoorSlide : DoorSlide};
        doors[leaf]->SetLocalPosition(closedDoorPositions.at(leaf) + opening * pose.doors);
    }
    if (brakeLamps)
        brakeLamps->SetActive(pose.speed < BrakingBelow);
}

void CityBusVisual::MoveHull()
{
    hull->SetActive(true);
    bow->SetLocalPosition(Vec3::Forward * std::min(lastPose.speed, BowReach));
    if (lastPose.speed == 0)
        return;

    // A sleeping body does not feel what moves into it.
    for (RigidBody& body : Objects::Each<RigidBody>()) {
        if (DistanceSquared(body.Object().Position(), Position()) < TouchReach * TouchReach)
            body.Wake();
    }
}

} // namespace Zolvan
