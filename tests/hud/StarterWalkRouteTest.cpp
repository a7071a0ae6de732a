#include "hud/map/StarterWalkRoute.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

/// The route as x and z pairs; empty when there is none.
std::vector<std::pair<float, float>> Walk(Vec3 from, Vec3 to)
{
    std::vector<Vec3> route{Vec3::One};
    const bool found = StarterWalkRoute::TryBuild(from, to, route);
    EXPECT_EQ(found, !route.empty());
    std::vector<std::pair<float, float>> points;
    for (const Vec3 point : route)
        points.emplace_back(Math::Round(point.x * 10) / 10, Math::Round(point.z * 10) / 10);
    return points;
}

using Points = decltype(Walk({}, {}));

TEST(StarterWalkRouteTest, FollowsThePavementsWithoutRepeatingAPoint)
{
    EXPECT_EQ(Walk({-7, 0, -40}, {-7, 0, -420}), (Points{{-7, -40},
                                                         {-7, -97},
                                                         {-7, -209},
                                                         {-5, -210},
                                                         {-5, -214},
                                                         {-7, -216},
                                                         {-7, -255},
                                                         {-7, -365},
                                                         {-7, -420}}));
    EXPECT_EQ(Walk({-7, 0, -120}, {-7, 0, -150}), (Points{{-7, -120}, {-7, -150}}));
    EXPECT_EQ(Walk({-30, 0, -256}, {-30, 0, -365}),
              (Points{{-30, -256}, {-30, -255}, {-7, -255}, {-7, -365}, {-30, -365}}));
    EXPECT_EQ(Walk({7, 0, -60}, {-7, 0, -60}), (Points{{7, -60}, {7, -97}, {-7, -97}, {-7, -60}}));
}

TEST(StarterWalkRouteTest, ReachesFurtherOnlyInTheSpawnAreaAndNeverOffTheGround)
{
    const Vec3 goal{-7, 0, -150};
    EXPECT_EQ(Walk({-3, 0, -60}, goal), (Points{{-3, -60}, {-7, -60}, {-7, -97}, {-7, -150}}));
    EXPECT_TRUE(Walk({-3, 0, -100}, goal).empty());
    EXPECT_TRUE(Walk({-7, 2, -100}, goal).empty());
    EXPECT_TRUE(Walk(goal, {500, 0, 500}).empty());
}

TEST(StarterWalkRouteTest, WhoeverHasARouteKeepsItAlongTheWholeRoad)
{
    for (const float spawn : {-4.0f, 2.0f}) {
        for (const float lane : {-10.0f, -3.0f, 0.0f, 3.0f, 7.0f, 11.0f}) {
            std::vector<Vec3> route;
            Vec3 before = Vec3::Back;
            for (float z = -60; z > -340; z -= 0.3f) {
                const float sway = 0.6f * std::sin(z);
                const Vec3 at{std::lerp(spawn, lane, std::min((-60 - z) / 20, 1.0f)) + sway, 0, z};
                ASSERT_TRUE(StarterWalkRoute::TryFollow(at, {-47.5, 0, -365}, route))
                    << lane << ", " << z;
                const Vec3 ahead = (StarterWalkRoute::Ahead(route) - at).Flat();
                EXPECT_LT(Angle(ahead, Vec3::Back), 90) << lane << ", " << z;
                EXPECT_LT(Angle(ahead, before), 45) << lane << ", " << z;
                before = ahead;
            }
        }
    }
}

TEST(StarterWalkRouteTest, WhoeverClimbsOntoACarBesideTheLineFindsItAgain)
{
    const Vec3 goal{-47.5, 0, -365};
    std::vector<Vec3> route;
    ASSERT_TRUE(StarterWalkRoute::TryFollow({-7, 0, -300}, goal, route));
    EXPECT_TRUE(StarterWalkRoute::TryFollow({-3, 0, -300}, goal, route));
    EXPECT_FALSE(StarterWalkRoute::TryFollow({-3, 2.4, -300}, goal, route));
    EXPECT_TRUE(StarterWalkRoute::TryFollow({-3, 0, -300}, goal, route));
}

TEST(StarterWalkRouteTest, WhoeverTurnsBackRoundACornerIsLedRoundItAgain)
{
    const Vec3 goal{-47.5, 0, -365};
    std::vector<Vec3> route;
    for (float z = -350; z > -365; z -= 0.3f)
        ASSERT_TRUE(StarterWalkRoute::TryFollow({-7, 0, z}, goal, route));
    for (float x = -7; x > -10; x -= 0.3f)
        ASSERT_TRUE(StarterWalkRoute::TryFollow({x, 0, -365}, goal, route));
    for (float x = -10; x < -7; x += 0.3f)
        ASSERT_TRUE(StarterWalkRoute::TryFollow({x, 0, -365}, goal, route));
    for (float z = -365; z < -350; z += 0.3f) {
        const Vec3 at{-7, 0, z};
        ASSERT_TRUE(StarterWalkRoute::TryFollow(at, goal, route));
        if (z > -360) {
            EXPECT_LT(Angle((StarterWalkRoute::Ahead(route) - at).Flat(), Vec3::Back), 10) << z;
        }
    }
}

} // namespace
} // namespace Zolvan
