/*
 * Pins down the conventions of the math types: handedness, order of rotations, rounding, wrapping
 * and text format. The expected values are worked out by hand, so a changed convention fails here
 * before it shows as a wrong turn elsewhere.
 */
#include "engine/core/Bounds.h"
#include "engine/core/Mat4.h"
#include "engine/core/MathFormat.h"
#include "engine/core/Random.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

testing::AssertionResult Near(Vec3 actual, Vec3 expected, float tolerance = 1e-3f)
{
    // A NaN fails this comparison, so it counts as not near.
    if (Distance(actual, expected) <= tolerance)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << fmt::format("{:.4f} is not {:.4f}", actual, expected);
}

TEST(Rotation, IsLeftHandedAndAppliesRollThenPitchThenYaw)
{
    EXPECT_TRUE(Near(Quat::Euler(0, 90, 0) * Vec3::Forward, Vec3::Right));
    EXPECT_TRUE(Near(Quat::Euler(90, 0, 0) * Vec3::Forward, Vec3::Down));
    EXPECT_TRUE(Near(Quat::Euler(0, 0, 90) * Vec3::Right, Vec3::Up));
    // Roll takes right to up, pitch takes up to forward, and yaw takes forward to right again.
    // Another order would end elsewhere.
    EXPECT_TRUE(Near(Quat::Euler(90, 90, 90) * Vec3::Right, Vec3::Right));
    EXPECT_FLOAT_EQ(SignedAngle(Vec3::Forward, Vec3::Right, Vec3::Up), 90);
}

TEST(Rotation, ReadsBackAsAnglesOfAWholeTurn)
{
    EXPECT_TRUE(Near(Quat::Euler(-10, -90, 5).EulerAngles(), {350, 270, 5}));
    // Looking straight down, yaw and roll turn about the same axis. The whole turn has to be read
    // as yaw, and precision is lower there.
    EXPECT_TRUE(Near(Quat::Euler(90, 30, 0).EulerAngles(), {90, 30, 0}, 0.05f));
    EXPECT_EQ(Quat::Identity.EulerAngles(), Vec3::Zero);
}

TEST(Rotation, LooksAlongAnyDirectionAndSurvivesNone)
{
    EXPECT_EQ(Quat::LookRotation(Vec3::Zero), Quat::Identity);
    for (const Vec3 direction : {Vec3::Up, Vec3::Down, Vec3::Back, Vec3{1, 2, -3}.Normalized()}) {
        EXPECT_TRUE(Near(Quat::LookRotation(direction) * Vec3::Forward, direction));
        // Opposite directions leave the axis of the half turn open, so a plain cross product would
        // give zero.
        EXPECT_TRUE(Near(Quat::FromTo(-direction, direction) * -direction, direction));
    }
    // The short way from 350 to 40 is 50 degrees through zero, and 20 of them end at 10.
    EXPECT_NEAR(RotateTowards(Quat::FromYaw(350), Quat::FromYaw(40), 20).Yaw(), 10, 1e-2);
}

TEST(Matrix, AgreesWithItsPartsAndInverts)
{
    const Quat rotation = Quat::Euler(20, 130, -40);
    const Mat4 matrix = Mat4::Compose({5, 6, 7}, rotation, {1, 2, 3});
    const Vec3 moved = matrix.TransformPoint(Vec3::One);
    EXPECT_TRUE(Near(moved, Vec3{5, 6, 7} + rotation * Vec3{1, 2, 3}));
    EXPECT_TRUE(Near(matrix.Inverse().TransformPoint(moved), Vec3::One));

    const Bounds turned =
        Bounds::Around({}, {2, 4, 6}).Transformed(Mat4::Compose({}, Quat::FromYaw(90)));
    // A quarter turn swaps the extents along x and z.
    EXPECT_TRUE(Near(turned.Size(), {6, 4, 2}));
}

TEST(Scalars, RoundToEvenSaturateAndWrap)
{
    // Halves go to the even neighbour: 2.5 down to 2, 3.5 up to 4.
    EXPECT_EQ(Math::RoundToInt(2.5), 2);
    EXPECT_EQ(Math::RoundToInt(3.5), 4);
    EXPECT_EQ(Math::RoundToInt(1e20), std::numeric_limits<int>::max());
    EXPECT_EQ(Math::ToInt64(-1e30), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(Math::FloorToInt(std::nan("")), 0);
    EXPECT_FLOAT_EQ(Math::Repeat(-1.0f, 5), 4);
    EXPECT_FLOAT_EQ(Math::DeltaAngle(350, 10), 20);
    EXPECT_EQ(Math::Wrap(-1, 6), 5);
}

TEST(Vectors, PrintWithTwoDecimalsUnlessToldOtherwise)
{
    EXPECT_EQ(fmt::format("{} {:.1f}", Vec3::Forward, Vec2{1, 2}), "(0.00, 0.00, 1.00) (1.0, 2.0)");
}

TEST(Random, GivesTheSameNumbersEverywhere)
{
    EXPECT_EQ(Random(0).Next(), 0xe220a8397b1dcdaf);
}

} // namespace
} // namespace Zolvan
