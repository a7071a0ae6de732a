/*
 * Kicks a ball on a court without a scene and steps it until it scores or time runs out. The table
 * varies start, height and angle around the edges of each goal, and a last case follows a miss
 * until the ball lies still.
 */
#include "game/economy/sport/CourtBall.h"
#include "engine/core/Quat.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

using Goal = CourtBall::Goal;

Goal PlayOut(CourtBall& ball)
{
    // 500 steps of 0.02 seconds allow ten seconds of play; a ball that has not scored by then
    // counts as a miss.
    for (int step = 0; step < 500; ++step) {
        if (const Goal goal = ball.Step(0.02f); goal != Goal::None)
            return goal;
    }
    return Goal::None;
}

TEST(CourtBall, ScoresOnlyThroughTheMouthOrTheHoop)
{
    // Neighbouring rows bracket a limit: a football enters from x 3.3 but not 3.6, and a
    // basketball thrown 15 degrees off still scores while 25 misses. The football at height 2.5
    // passes over the goal.
    const struct {
        int sport;
        Vec3 from;
        float yaw;
        Goal goal;
    } cases[] = {
        {Sport::Football, {0, 0.24, 8}, 0, Goal::Home},
        {Sport::Football, {3.3, 0.24, -8}, 180, Goal::Away},
        {Sport::Football, {3.6, 0.24, 8}, 0, Goal::None},
        {Sport::Football, {0, 2.5, 13}, 0, Goal::None},
        {Sport::Puck, {1.3, 0.12, 0}, 0, Goal::Home},
        {Sport::Puck, {1.5, 0.12, 0}, 0, Goal::None},
        {Sport::Hoops, {0, 0.24, 0}, 15, Goal::Home},
        {Sport::Hoops, {0, 0.24, 0}, 25, Goal::None},
    };
    for (const auto& [sport, from, yaw, goal] : cases) {
        CourtBall ball{sport, {8, 14}, from};
        ball.Kick(Quat::FromYaw(yaw) * Vec3::Forward, false);
        EXPECT_EQ(PlayOut(ball), goal) << sport << " from x " << from.x << " at " << yaw;
    }
}

TEST(CourtBall, AMissComesToRestInsideTheWalls)
{
    CourtBall ball{Sport::Football, {8, 14}, {7, 0.24, 12}};
    ball.Kick({1, 0, 1}, false);
    EXPECT_EQ(PlayOut(ball), Goal::None);
    EXPECT_LT(ball.velocity.Length(), 0.05f);
    EXPECT_LT(ball.position.x, 7);
    EXPECT_LT(ball.position.z, 14);
    EXPECT_FLOAT_EQ(ball.position.y, 0.24f);
}

} // namespace
} // namespace Zolvan
