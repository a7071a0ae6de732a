/*
 * Runs small scripts through the smoke test harness and reads the outcome from the log. Play
 * creates the scripted test, starts it under the word X and steps simulated time, after which the
 * tests count the lines with that word's tags. One test instead looks at which command line flags
 * start a script in which build.
 */
#include "scenarios/harness/SmokeTest.h"
#include "engine/core/Application.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Files.h"
#include "engine/scene/Objects.h"
#include "support/game/GameTest.h"

namespace Zolvan {
namespace {

/// Plays whatever script a test gives it.
class Scripted final : public SmokeTest {
public:
    using SmokeTest::AwaitRefusal;
    using SmokeTest::Check;
    using SmokeTest::CheckAfter;
    using SmokeTest::TakeFixture;
    using SmokeTest::Until;

    // Keeps the lambda alive while the coroutine made from it runs, and has to be set before Begin
    // because Script calls it.
    std::function<Routine(Scripted&)> steps;

private:
    Routine Script() override { return steps(*this); }
};

class SmokeTestTest : public GameTest {
protected:
    void Play(std::function<Routine(Scripted&)> steps, double seconds = 1, double deadline = 2)
    {
        Scripted& test = SceneObject::Create("Test").Add<Scripted>();
        test.steps = std::move(steps);
        test.Begin({.word = "X", .deadline = deadline, .deadlineFormat = "ZOLVAN_X_TIMEOUT"},
                   "client");
        RunFor(seconds);
    }

    /// The quit is never granted here, as when it waits for saves.
    void ExpectOnlyVerdict(bool passed)
    {
        // The bool serves as a count, so one verdict is logged exactly once and the other not at
        // all.
        EXPECT_EQ(Logged("ZOLVAN_X_PASSED"), passed);
        EXPECT_EQ(Logged("ZOLVAN_X_FAILED"), !passed);
    }
};

TEST_F(SmokeTestTest, AWaitThatRunsOutNamesItsLabelAndEndsTheScript)
{
    Play([](Scripted& test) -> Routine {
        co_await test.Until([] { return true; }, "AT_ONCE", 0);
        co_await test.Until([] { return false; }, "NEVER", 0.5);
        test.Check(true, "TOO_LATE");
    });
    // Only AT_ONCE counts; reaching TOO_LATE would make it 2.
    EXPECT_EQ(Logged("ZOLVAN_X_CHECK"), 1);
    EXPECT_EQ(Logged("NEVER timed out"), 1);
    ExpectOnlyVerdict(false);
}

TEST_F(SmokeTestTest, TheDeadlineIsFinalAndRunsTheStepsCleanUp)
{
    // The co_await must stay exactly three lines below this one, since the log is expected to name
    // its line.
    constexpr int WaitingLine = __LINE__ + 3;
    const auto slowScript = [](Scripted&) -> Routine {
        const OnExit cleanUp([] { Log::Info("cleaned up"); });
        co_await RealSeconds(3);
    };
    // Five seconds would let the 3-second wait finish, so only the deadline at 2 can cut it off.
    Play(slowScript, 5);
    EXPECT_EQ(Logged("ZOLVAN_X_TIMEOUT"), 1);
    EXPECT_EQ(Logged("cleaned up"), 1);
    EXPECT_EQ(Logged(fmt::format("waiting at SmokeTestTest.cpp:{}", WaitingLine)), 1);
    ExpectOnlyVerdict(false);
}

TEST_F(SmokeTestTest, ALateEffectPassesButARefusalThatNeverComesFails)
{
    const auto script = [](Scripted& test) -> Routine {
        // The effect comes after 2 seconds, past the 0.5 given, and must still pass. Both waits
        // read this variable, so setting it again rearms the condition.
        double late = Clock::Real() + 2;
        const auto comes = [&late] { return Clock::Real() > late; };
        co_await test.CheckAfter(0.5, comes, "LATE");
        late = Clock::Real() + 2;
        co_await test.AwaitRefusal(0.5, comes);
        test.Check(Clock::Real() > late + 0.5, "PAUSED_AFTER_THE_REFUSAL");
        co_await test.AwaitRefusal(0.5, [] { return false; });
    };
    // The deadline lies beyond the run, so it cannot be what fails the script.
    Play(script, 20, 30);
    EXPECT_EQ(Logged("did not refuse the request after PAUSED_AFTER_THE_REFUSAL"), 1);
    ExpectOnlyVerdict(false);
}

TEST_F(SmokeTestTest, AReleaseBuildStartsOnlyWhatIsMeantForIt)
{
    SmokeRegistry::Add<Scripted>(
        {.flag = "-x-smoke", .otherFlags = {"-x-preview"}, .releaseFlag = "-x-release"});
    const auto starts = [](const char* flag) {
        CommandLine::Set({flag, "host"});
        SmokeRegistry::StartFlagged();
        const Ref<Scripted> test = Objects::FindFirst<Scripted>();
        // Removed at once, so that the next flag cannot find this one.
        return test && (test->DestroyNow(), true);
    };
    for (const bool development : {true, false}) {
        Application::SetBuild({.development = development});
        EXPECT_EQ(starts("-x-smoke"), development);
        EXPECT_EQ(starts("-x-preview"), development);
        EXPECT_TRUE(starts("-x-release"));
    }
    Application::SetBuild({});
}

TEST_F(SmokeTestTest, AFixtureIsDeletedEvenWhenItDoesNotParse)
{
    const std::string path = Files::DataPath("x-fixture.json");
    // The string is never closed, so parsing fails, and even then the text must not reach the log.
    ASSERT_TRUE(Files::Replace(path, R"({"password": "hunter2)"));
    Play([](Scripted& test) -> Routine {
        co_await test.TakeFixture("x-fixture.json", "FIXTURE", 1);
    });
    EXPECT_FALSE(Files::Exists(path));
    EXPECT_EQ(Logged("hunter2"), 0);
    ExpectOnlyVerdict(false);
}

} // namespace
} // namespace Zolvan
