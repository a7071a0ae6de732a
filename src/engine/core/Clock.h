#pragma once

#include <cstdint>

/// Times in seconds. Game and unscaled time stand still during a frame; real time and UTC do not.
namespace Zolvan::Clock {

constexpr float PhysicsStep = 0.02f;

/// A frame that took longer counts as this long in game time, so a stall is not caught up at once.
constexpr float MaximumDelta = 1.0f / 3;

/// Since start, scaled. During a physics step, the time of that step.
double Game();

/// The length of this frame in game time. During a physics step, `PhysicsStep`.
float Delta();

/// Since start, as of the beginning of this frame.
double Unscaled();
float UnscaledDelta();

/// Since start, now.
double Real();

/// Since the Unix epoch, now.
double Utc();
int64_t UnixSeconds();
int64_t UnixMilliseconds();

int64_t FrameCount();

void SetScale(float scale);

/// How far game time is past the last physics step, in 0..1 of a step.
float PhysicsFraction();

/// From here on real time and UTC move only by `Advance`, and game time starts at 0. For unit tests
/// and offline rendering.
void UseManualTime(double utcNow);
void UseSystemTime();
bool IsManual();
void Advance(double seconds);

/// For the frame loop.
void BeginFrame();

/// Enters the next physics step that is due; false, and back in the frame, when none is.
bool NextPhysicsStep();

} // namespace Zolvan::Clock
