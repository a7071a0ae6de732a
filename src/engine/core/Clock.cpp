/*
 * Keeps real, UTC, unscaled, game and physics time in one state. BeginFrame moves unscaled and
 * game time on, then NextPhysicsStep is called until it returns false, with physics time catching
 * up step by step. While it returns true, Game and Delta answer for the step instead of the frame.
 */
#include "engine/core/Clock.h"

#include "engine/core/Math.h"

#include <algorithm>
#include <chrono>

namespace Zolvan::Clock {
namespace {

/// `PhysicsStep` without the rounding of a float, so that fifty steps make exactly a second.
constexpr double ExactPhysicsStep = 0.02;

struct State {
    double realOffset = 0;
    double manualReal = 0;
    double manualUtc = 0;
    double unscaled = 0;
    double game = 0;
    double physics = 0;
    int64_t frames = 0;
    float unscaledDelta = 0;
    float delta = 0;
    float scale = 1;
    bool manual = false;
    bool inPhysicsStep = false;
} state;

template <class SystemClock>
double Now()
{
    return std::chrono::duration<double>(SystemClock::now().time_since_epoch()).count();
}

double SinceStart()
{
    // Set by the first call, which is therefore time 0.
    static const double start = Now<std::chrono::steady_clock>();
    return Now<std::chrono::steady_clock>() - start;
}

} // namespace

double Game()
{
    return state.inPhysicsStep ? state.physics : state.game;
}
float Delta()
{
    return state.inPhysicsStep ? PhysicsStep : state.delta;
}
double Unscaled()
{
    return state.unscaled;
}
float UnscaledDelta()
{
    return state.unscaledDelta;
}
double Real()
{
    return state.manual ? state.manualReal : SinceStart() + state.realOffset;
}
double Utc()
{
    return state.manual ? state.manualUtc : Now<std::chrono::system_clock>();
}
int64_t UnixSeconds()
{
    return int64_t(Utc());
}
int64_t UnixMilliseconds()
{
    return int64_t(Utc() * 1000);
}
int64_t FrameCount()
{
    return state.frames;
}
void SetScale(float scale)
{
    state.scale = std::max(scale, 0.0f);
}

float PhysicsFraction()
{
    // Game time 0.01 s past the last step gives 0.5.
    return Math::Clamp01(float((state.game - state.physics) / ExactPhysicsStep));
}

void UseManualTime(double utcNow)
{
    // A second call in manual time lets game time stand.
    if (!state.manual)
        state.game = 0;
    // Rounded up, so time starts at a whole second and does not go back: 3.2 becomes 4.
    state.manualReal = state.unscaled = std::ceil(Real());
    state.manualUtc = utcNow;
    state.physics = state.game;
    state.manual = true;
}

void UseSystemTime()
{
    // Lets real time go on from the manual value: at 10, with 4 s since the start, the offset is
    // 6. Real() must be read while the time is still manual.
    state.realOffset = Real() - SinceStart();
    state.manual = false;
}

bool IsManual()
{
    return state.manual;
}

void Advance(double seconds)
{
    state.manualReal += seconds;
    state.manualUtc += seconds;
}

void BeginFrame()
{
    const double now = Real();
    const double elapsed = now - std::exchange(state.unscaled, now);
    // The limit comes before the scale: a stall of 2 s at scale 0.5 adds 1/6 s, while
    // unscaledDelta keeps the 2 s.
    const double scaled = std::min(elapsed, double(MaximumDelta)) * state.scale;
    state.unscaledDelta = float(elapsed);
    state.delta = float(scaled);
    state.game += scaled;
    ++state.frames;
}

bool NextPhysicsStep()
{
    // The small allowance keeps rounding from putting off a step that is due. From 0, a frame of
    // 0.05 s gives two steps and leaves 0.01 s.
    state.inPhysicsStep = state.physics + ExactPhysicsStep <= state.game + 1e-7;
    if (state.inPhysicsStep)
        state.physics += ExactPhysicsStep;
    return state.inPhysicsStep;
}

} // namespace Zolvan::Clock
