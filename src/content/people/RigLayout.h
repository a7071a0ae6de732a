#pragma once

#include "engine/core/Vec3.h"
#include "game/characters/body/HumanMeasures.h"

/// Where the humanoid rig's joints rest, in its root's frame. `side` is -1 left and 1 right.
namespace Zolvan::RigLayout {

constexpr float UpperArm = 0.285f;
constexpr Vec3 Head{0, 1.5, 0};

constexpr Vec3 Shoulder(float side)
{
    return {0.178f * side, 1.41, 0};
}
constexpr Vec3 Elbow(float side)
{
    return Shoulder(side) + Vec3::Down * UpperArm;
}
constexpr Vec3 Wrist(float side)
{
    return Elbow(side) + Vec3::Down * HumanMeasures::Forearm;
}
constexpr Vec3 Hip(float side)
{
    return {0.086f * side, HumanMeasures::HipHeight, 0};
}
constexpr Vec3 Knee(float side)
{
    return Hip(side) + Vec3::Down * HumanMeasures::Thigh;
}
constexpr Vec3 Ankle(float side)
{
    return Knee(side) + Vec3::Down * HumanMeasures::Shin;
}

/// The garments' bones. A limb's three follow each other from the body outward.
constexpr int RootBone = 0;
constexpr int ChestBone = 1;
constexpr int HeadBone = 14;
constexpr int ArmBone(float side)
{
    return side < 0 ? 2 : 5;
}
constexpr int LegBone(float side)
{
    return side < 0 ? 8 : 11;
}

constexpr Vec3 BonePositions[] = {{},           {0, HumanMeasures::ChestHeight, 0},
                                  Shoulder(-1), Elbow(-1),
                                  Wrist(-1),    Shoulder(1),
                                  Elbow(1),     Wrist(1),
                                  Hip(-1),      Knee(-1),
                                  Ankle(-1),    Hip(1),
                                  Knee(1),      Ankle(1),
                                  Head};

} // namespace Zolvan::RigLayout
