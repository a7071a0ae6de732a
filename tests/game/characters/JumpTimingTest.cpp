/*
 * Feeds JumpTiming made-up clock times, so the grace periods around landing, edge and repeated
 * jumps are tested without waiting.
 */
#include "game/characters/motor/JumpTiming.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

/// Presses at one time and looks at another.
bool JumpsOnLandingAfter(double seconds)
{
    JumpTiming jump;
    jump.Request();
    EXPECT_FALSE(jump.Advance(5, false, true));
    return jump.Advance(5 + seconds, true, true);
}

bool JumpsOffAnEdgeAfter(double seconds)
{
    JumpTiming jump;
    jump.Advance(5, true, true);
    // Requested after the grounded Advance, which would otherwise use up the jump itself.
    jump.Request();
    return jump.Advance(5 + seconds, false, true);
}

TEST(JumpTiming, ForgivesAPressJustBeforeLandingOrJustAfterTheEdge)
{
    EXPECT_TRUE(JumpsOnLandingAfter(0.11));
    EXPECT_FALSE(JumpsOnLandingAfter(0.13));
    EXPECT_TRUE(JumpsOffAnEdgeAfter(0.09));
    EXPECT_FALSE(JumpsOffAnEdgeAfter(0.11));
}

TEST(JumpTiming, ASecondJumpNeedsGroundAndAQuarterSecond)
{
    JumpTiming jump;
    const auto press = [&](double now, bool grounded) {
        jump.Request();
        return jump.Advance(now, grounded, true);
    };
    EXPECT_TRUE(press(1, true));
    // Only 0.05 s after leaving the ground, but the jump has already spent the edge's grace.
    EXPECT_FALSE(press(1.05, false));
    EXPECT_FALSE(press(1.2, true));
    // 0.26 s after the first jump and 0.06 s after the last press, so both limits are met.
    EXPECT_TRUE(jump.Advance(1.26, true, true)) << "the last press is still buffered";
    EXPECT_FALSE(press(2, false));
}

TEST(JumpTiming, LosingTheRightToJumpDropsTheWish)
{
    JumpTiming jump;
    jump.Request();
    EXPECT_FALSE(jump.Advance(1, true, false));
    EXPECT_FALSE(jump.Advance(1.01, true, true));
}

} // namespace
} // namespace Zolvan
