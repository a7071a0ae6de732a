#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/scene/FrameLoop.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

namespace Zolvan {

/// An empty world on a clock that moves only when the test steps it. An exception that reaches the
/// engine fails the test unless the test has taken it with `TakeUnhandled`.
class EngineTest : public testing::Test, public Tracked {
protected:
    /// Wednesday 15 July 2026, noon in Moscow.
    static constexpr double StartUtc = 1'784'106'000;

    EngineTest();
    ~EngineTest() override;

    void Step(int frames = 1);
    void RunFor(double seconds);

    /// False when the condition still does not hold after that much simulated time.
    [[nodiscard]] bool RunUntil(const std::function<bool()>& condition, double seconds = 10);

    /// How many lines logged so far contain the text.
    int Logged(std::string_view text) const;
    std::vector<std::string> TakeUnhandled() { return std::exchange(unhandled, {}); }

    double frameSeconds = 1.0 / 60;

private:
    std::vector<std::string> lines;
    std::vector<std::string> unhandled;
};

} // namespace Zolvan
