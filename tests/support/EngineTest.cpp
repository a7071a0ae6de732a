#include "support/EngineTest.h"

#include <algorithm>

namespace Zolvan {

EngineTest::EngineTest()
{
    Clock::UseManualTime(StartUtc);
    Log::Written().Subscribe(*this, [this](Log::Level, std::string_view line) {
        (line.starts_with("Unhandled exception:") ? unhandled : lines).emplace_back(line);
    });
}

EngineTest::~EngineTest()
{
    FrameLoop::Clear();
    Clock::SetScale(1);
    Clock::UseSystemTime();
    for (const std::string& line : unhandled)
        ADD_FAILURE() << line;
}

void EngineTest::Step(int frames)
{
    for (int i = 0; i < frames; ++i) {
        Clock::Advance(frameSeconds);
        FrameLoop::Step();
    }
}

void EngineTest::RunFor(double seconds)
{
    Step(Math::RoundToInt(seconds / frameSeconds));
}

bool EngineTest::RunUntil(const std::function<bool()>& condition, double seconds)
{
    const double deadline = Clock::Real() + seconds;
    while (!condition()) {
        if (Clock::Real() >= deadline)
            return false;
        Step();
    }
    return true;
}

int EngineTest::Logged(std::string_view text) const
{
    return int(std::ranges::count_if(
        lines, [text](const std::string& line) { return line.find(text) != line.npos; }));
}

} // namespace Zolvan
