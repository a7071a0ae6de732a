/*
 * Checks the walking route between two points by comparing its corners with lists written out by
 * hand. The tests go through one helper, which builds the route, checks that success and a
 * non-empty route agree, and hands back rounded x and z pairs.
 */
#include "hud/map/StarterWalkRoute.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

/// The route as x and z pairs; empty when there is none.
std::vector<std::pair<float, float>> Walk(Vec3 from, Vec3 to)
{
    // The stray point proves that TryBuild replaces what the route held, even when it finds
    // nothing.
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
    // The route does not cross at z = -60: it walks 37 to the crossing at -97, 14 over and 37
    // back.
    EXPECT_EQ(Walk({7, 0, -60}, {-7, 0, -60}), (Points{{7, -60}, {7, -97}, {-7, -97}, {-7, -60}}));
}

TEST(StarterWalkRouteTest, ReachesFurtherOnlyInTheSpawnAreaAndNeverOffTheGround)
{
    const Vec3 goal{-7, 0, -150};
    EXPECT_EQ(Walk({-3, 0, -60}, goal), (Points{{-3, -60}, {-7, -60}, {-7, -97}, {-7, -150}}));
    // The same 4 units off the pavement that pass at z = -60 are too far at -100.
    EXPECT_TRUE(Walk({-3, 0, -100}, goal).empty());
    EXPECT_TRUE(Walk({-7, 2, -100}, goal).empty());
    EXPECT_TRUE(Walk(goal, {500, 0, 500}).empty());
}

} // namespace
} // namespace Zolvan
