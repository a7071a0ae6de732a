/*
 * Checks how a safe area in pixels becomes fractions of the screen.
 */
#include "game/shared/SafeAreaPanel.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

TEST(SafeAreaPanelTest, ClampsToTheScreenAndFallsBackToAllOfIt)
{
    const Rect whole{0, 0, 1, 1};
    // Left is 500 of 2000, or 0.25. The y of -50 is cut to 0, the right edge of 9500 to 2000, and
    // -50 + 550 ends at half the height.
    EXPECT_EQ(SafeAreaPanel::Normalize(2000, 1000, {500, -50, 9000, 550}),
              (Rect{0.25f, 0, 0.75f, 0.5f}));
    for (const Rect senseless : {Rect{10, 10, 0, 50}, Rect{3000, 0, 10, 10}, Rect{NAN, 0, 10, 10},
                                 Rect{500, 500, -100, 100}})
        EXPECT_EQ(SafeAreaPanel::Normalize(2000, 1000, senseless), whole);
    EXPECT_EQ(SafeAreaPanel::Normalize(0, 1000, {0, 0, 10, 10}), whole);
    EXPECT_EQ(SafeAreaPanel::Simulate(2000, 1000, SafeAreaPanel::Simulation::SideCutout, {}),
              (Rect{160, 30, 1780, 940}));
}

} // namespace
} // namespace Zolvan
