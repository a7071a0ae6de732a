/*
 * Probes a fixed zone on the map with points, paths and evictions. Height plays no part, and the
 * border is widened by a margin of about six metres plus the caller's radius. The zone can be
 * lifted for the lifetime of a tracked object, which is static state that must end with that
 * object.
 */
#include "game/conflict/KremlinPeaceZone.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

using namespace KremlinPeaceZone;

TEST(KremlinPeaceZone, HoldsTheKremlinAtAnyHeight)
{
    // The last two are not finite; such a position counts as inside, so bad coordinates never lift
    // the protection.
    for (const Vec3 point : {Vec3{0, 1.8, 18.5},
                             {0, 0, -90},
                             {-105, 0, -95},
                             {75, 0, 350},
                             {0, 500, 20},
                             {0, -30, 20},
                             {std::nanf(""), 0, -900},
                             {900, Math::Infinity, 0}})
        EXPECT_TRUE(Contains(point)) << point.x << " " << point.z;
    EXPECT_FALSE(Contains({-20, 0, -208}));
    EXPECT_FALSE(Contains({575, -14, 482}));
}

TEST(KremlinPeaceZone, ReachesItsBorderPlusTheRadius)
{
    const Vec3 westEdge{-112.892, 0, 59.783};
    EXPECT_TRUE(Contains(westEdge + Vec3::Left * 5.9f));
    // A negative radius does not shrink the zone: 5.9 m from the edge is still inside.
    EXPECT_TRUE(Contains(westEdge + Vec3::Left * 5.9f, -3));
    EXPECT_FALSE(Contains(westEdge + Vec3::Left * 6.1f));
    EXPECT_TRUE(Contains(westEdge + Vec3::Left * 6.1f, 0.3f));
}

TEST(KremlinPeaceZone, APathCanTouchItWithBothEndsOutside)
{
    EXPECT_TRUE(Crosses({-200, 30, 200}, {300, 30, 200}));
    EXPECT_TRUE(Crosses({257, 0, -300}, {257, 0, 0}));
    EXPECT_FALSE(Crosses({259, 0, -300}, {259, 0, 0}));
    EXPECT_FALSE(Crosses({-20, 0, -208}, {-20, 0, -230}));
    // A path without length is judged as a single point.
    EXPECT_FALSE(Crosses({-200, 0, 200}, {-200, 0, 200}));
}

TEST(KremlinPeaceZone, EvictionAlwaysEndsOutside)
{
    for (int x = -160; x <= 300; x += 23) {
        for (int z = -180; z <= 460; z += 31)
            EXPECT_FALSE(Contains(Outside({x, 3, z}, 5), 5)) << x << " " << z;
    }
}

TEST(KremlinPeaceZone, IsLiftedOnlyWhileTheMapLives)
{
    {
        const Tracked room;
        LiftWhileAlive(room);
        EXPECT_FALSE(Contains({}));
        EXPECT_FALSE(Crosses({-200, 0, 200}, {300, 0, 200}));
    }
    EXPECT_TRUE(Contains({}));
}

} // namespace
} // namespace Zolvan
