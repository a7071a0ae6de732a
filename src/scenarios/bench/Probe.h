#pragma once

#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

/// The base of the scripts that `tools/bench` starts. They measure and report; the tool judges.
class Probe : public SmokeTest {
public:
    /// Of a probe that is started by "-zolvan-bench-" and the name.
    static SmokeSetup Setup(const std::string& name)
    {
        return {.flag = "-zolvan-bench-" + name, .objectName = "BenchmarkProbe", .word = "BENCH"};
    }

protected:
    void Report(std::string_view figure, double value) const;

    /// Signs in as a player does, and returns the seconds from the click until the player can walk.
    Task<double> Join();

    /// A streamed teleport; returns the seconds until the player can walk again.
    Task<double> Teleport(Vec3 point);

    /// Everything in sight is loaded, and everything out of sight is unloaded.
    static bool StreamingDone();
    Routine AwaitStreaming();

    /// The processor time that the main thread has had, in milliseconds. Unlike the time of day, it
    /// does not run on while other processes have the core.
    static double ThreadMs();

    /// Likewise of all threads, the software rasteriser's too.
    static double ProcessMs();

    /// The main thread's mean processor time a frame over that many real seconds.
    static Task<double> MeanFrameMs(double seconds);

    /// What a frame costs more with something switched on. The two states take turns, so that a
    /// drift in the machine's speed falls on both.
    static Task<double> ExtraFrameMs(std::function<void(bool on)> turn);

    static double Median(std::vector<double> values);
};

} // namespace Zolvan
