/*
 * Gives each test its own data folder, a manual clock, a fixed random seed and a record of the
 * log, and takes them down afterwards. Simulated time passes through Step, on which RunFor and
 * RunUntil are built.
 */
#include "support/EngineTest.h"

#include "engine/core/Preferences.h"
#include "engine/core/Random.h"

#include <algorithm>
#include <filesystem>
#include <unistd.h>

namespace Zolvan {
namespace {

/// Tests run side by side, and none may touch the player's own preferences.
std::filesystem::path ScratchDataFolder()
{
    return std::filesystem::temp_directory_path() / fmt::format("zolvan-test-{}", getpid());
}

} // namespace

EngineTest::EngineTest()
{
    setenv("ZOLVAN_DATA_DIR", ScratchDataFolder().c_str(), 1);
    Preferences::Reload();
    Clock::UseManualTime(StartUtc);
    Random::Shared() = Random(1);
    Log::Written().Subscribe(*this, [this](Log::Level, std::string_view line) {
        (line.starts_with("Unhandled exception:") ? unhandled : lines).emplace_back(line);
    });
}

EngineTest::~EngineTest()
{
    // Comes first so that exceptions logged while the world is cleared are still caught and
    // reported below.
    FrameLoop::Clear();
    Preferences::Reload();
    std::filesystem::remove_all(ScratchDataFolder());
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
    // Half a second at 1/60 is 30 frames; rounding keeps a quotient just under 30 from losing one.
    Step(Math::RoundToInt(seconds / frameSeconds));
}

bool EngineTest::RunUntil(const std::function<bool()>& condition, double seconds)
{
    const double deadline = Clock::Real() + seconds;
    // Tested before the deadline, so a condition met by the last frame still counts.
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
