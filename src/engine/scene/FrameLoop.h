#pragma once

#include "engine/core/Event.h"

namespace Zolvan {

/// The places in a frame where the engine's systems work, in the order they come.
enum class FramePhase : uint8_t {
    Input,     ///< Window events, keys and pointers; finished HTTP requests and look-ups.
    NetworkIn, ///< Messages, then the tick. Scene loading follows.
    Physics,   ///< Once for each 50 Hz step that is due, after the components' `OnPhysicsStep`.
    Update,    ///< Before the components' `OnFrame`, the routines and `OnLate`.
    Layout,    ///< After `OnLate` and the frame's destruction: interface layout, particles, sound.
    Draw,      ///< End-of-frame routines follow.
    Present,   ///< Pictures and the buffer swap.
    NetworkOut,
    Count
};

namespace FrameLoop {

/// A system subscribes when it is first used, so a process pays only for what it touches.
Event<>& On(FramePhase phase);

/// Runs frames at the target rate until a quit request is granted, tears the scenes down, and
/// returns the exit status.
int Run();

/// Starts the next frame almost at once. For work that goes frame by frame while all else waits.
void Hurry();

/// One frame, without sleeping.
void Step();

/// Destroys every object, scene and routine.
void Clear();

/// The CPU's work on the last frame, sleep aside, and that of one phase in it; in seconds.
double LastFrameSeconds();
double LastPhaseSeconds(FramePhase phase);

} // namespace FrameLoop
} // namespace Zolvan
