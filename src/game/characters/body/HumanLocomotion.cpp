/*
 * Turns each frame's displacement and turn into a smoothed speed, a gait weight, a travel
 * direction and a phase of the step cycle. The phase advances by distance over stride length,
 * which keeps the feet in step with the ground. Turning on the spot advances it too. A jump too
 * long or too fast to be travel resets everything, so the figure starts again from standing.
 */
#include "game/characters/body/HumanLocomotion.h"

#include "game/characters/body/Gait.h"

#include <algorithm>

namespace Zolvan {
namespace {

/// Beyond either of these the figure was placed, not moved.
constexpr float LongestStep = 2;
constexpr float FastestTravel = 12;

constexpr float FullStrideSpeed = 0.65f;
constexpr float WidestSideStep = 70;
constexpr float CyclesPerTurnInPlace = 1.8f;

} // namespace

void HumanLocomotion::Step(Vec3 displacement, Quat facing, float yawDelta, float elapsed,
                           bool moving, float strideScale)
{
    if (elapsed <= 0 || !std::isfinite(elapsed))
        return;
    const float moved = displacement.Flat().Length();
    // Moving 0.3 m in 0.02 s is 15 m/s, so it resets although the step is short.
    if (!std::isfinite(moved) || moved > LongestStep || moved / elapsed > FastestTravel) {
        Reset();
        return;
    }

    const float distance = moving ? moved : 0;
    const float travelSpeed = distance / elapsed;
    const float yawRate = yawDelta / elapsed;
    // Caps the smoothing after a long frame. Distance and rates still use the full time.
    const float smoothing = std::min(elapsed, 0.1f);
    speed = Math::Lerp(speed, travelSpeed, Math::Decay(12, smoothing));
    turn = Math::Lerp(turn, Math::Clamp(yawRate / 180, -1, 1), Math::Decay(10, smoothing));

    float travelYaw = 0;
    if (distance > 0.00001f) {
        const Vec3 local = facing.Inverse() * displacement.Flat();
        const float sense = Math::Sign(local.z); // Backing up runs the cycle in reverse.
        // Going back and to the right at 135 degrees becomes a reversed walk at -45, so the hips
        // need not turn past the limit.
        travelYaw = Math::Clamp((local * sense).Yaw(), -WidestSideStep, WidestSideStep);
        cycle +=
            sense * distance / (Gait::StrideLength(speed) * Math::Clamp(strideScale, 0.25f, 3));
    }
    // Shuffling needs a figure that is nearly still and turns faster than 25 degrees a second.
    const float shuffle = travelSpeed < 0.05f ? Math::InverseLerp(25, 140, std::abs(yawRate)) : 0;
    if (shuffle > 0)
        cycle += std::abs(yawDelta) / 360 * CyclesPerTurnInPlace;
    cycle = Math::Repeat(cycle, 1);

    // Turning on the spot gives at most 0.3 of a full stride.
    const float target = std::max(Math::Clamp01(travelSpeed / FullStrideSpeed), 0.3f * shuffle);
    amount = Math::MoveTowards(amount, target, smoothing * (target > amount ? 7 : 5));
    // Takes the shorter way round to the new direction.
    moveYaw += Math::DeltaAngle(moveYaw, travelYaw) * Math::Decay(14, smoothing);
}

} // namespace Zolvan
