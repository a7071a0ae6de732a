/*
 * Runs coroutines on a component and checks when they resume, how they fail and what happens when
 * their owner goes away. A routine is handed to the owner's Run() and then moves on as the fixture
 * steps frames or seconds. Results come out through captured locals, which therefore have to
 * outlive the steps.
 */
#include "engine/scene/Component.h"
#include "support/EngineTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

class Owner final : public Component {};

class RoutineTest : public EngineTest {
protected:
    Ref<Owner> owner = SceneObject::Create("Owner").Add<Owner>();
};

Task<int> AfterFrames(int frames)
{
    for (int i = 0; i < frames; ++i)
        co_await NextFrame();
    co_return frames;
}

TEST_F(RoutineTest, NestingAndConditionsThatHoldCostNoFrame)
{
    std::vector<int64_t> frames;
    const int64_t start = Clock::FrameCount();
    const auto script = [&]() -> Routine {
        co_await AfterFrames(0);
        co_await Until([] { return true; });
        frames.push_back(Clock::FrameCount() - start);
        EXPECT_EQ(co_await AfterFrames(2), 2);
        frames.push_back(Clock::FrameCount() - start);
        // The routine is in frame 2 here, whose end is still to come, so this wait ends in frame
        // 2. The next one starts at that end and so lasts until the end of frame 3.
        co_await EndOfFrame();
        frames.push_back(Clock::FrameCount() - start);
        co_await EndOfFrame();
        frames.push_back(Clock::FrameCount() - start);
    };
    const RoutineHandle handle = owner->Run(script());
    Step(5);
    EXPECT_THAT(frames, testing::ElementsAre(0, 2, 2, 3));
    EXPECT_FALSE(handle.Running());
}

TEST_F(RoutineTest, GameSecondsFollowTheScaleAndRealOnesDoNot)
{
    const auto wait = [](Wait what) -> Routine { co_await what; };
    Clock::SetScale(0.5);
    const RoutineHandle game = owner->Run(wait(Seconds(1)));
    const RoutineHandle real = owner->Run(wait(RealSeconds(1)));
    // At half scale 1.5 real seconds are 0.75 game seconds, too few for the game wait. Another 0.6
    // make 2.1 real and 1.05 game seconds.
    RunFor(1.5);
    EXPECT_TRUE(game.Running());
    EXPECT_FALSE(real.Running());
    RunFor(0.6);
    EXPECT_FALSE(game.Running());
}

TEST_F(RoutineTest, ExceptionsPassUpFromConditionsThroughNestedRoutines)
{
    int polls = 0;
    const auto inner = [&]() -> Routine {
        // The condition is false twice and throws at the third poll, so the exception starts in
        // the polling and not in the routine's own body.
        co_await Until([&] { return ++polls < 3 ? false : throw std::runtime_error("inner"); });
    };
    const auto outer = [&]() -> Routine {
        try {
            co_await inner();
        } catch (const std::runtime_error& error) {
            throw std::runtime_error(std::string("outer after ") + error.what());
        }
    };
    owner->Run(outer());
    Step(4);
    EXPECT_THAT(TakeUnhandled(), testing::ElementsAre("Unhandled exception: outer after inner"));
}

TEST_F(RoutineTest, ARoutineThatDestroysItsOwnerEndsAtItsNextWaitAndCleansUp)
{
    const auto token = std::make_shared<int>();
    int reached = 0;
    // The token is taken by value, so its count tells whether the routine's frame still exists.
    const auto inner = [&](std::shared_ptr<int>) -> Routine {
        co_await NextFrame();
        owner->Object().DestroyNow();
        reached = 1;
        co_await NextFrame();
        reached = 2;
    };
    const auto outer = [&]() -> Routine { co_await inner(token); };
    owner->Run(outer());
    // This second run is still waiting when the first destroys their shared owner; it has to
    // release its token without going on.
    owner->Run(outer());
    EXPECT_GT(token.use_count(), 1);
    Step(3);
    EXPECT_EQ(reached, 1);
    EXPECT_EQ(token.use_count(), 1);
}

} // namespace
} // namespace Zolvan
