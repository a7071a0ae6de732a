/*
 * Poses a humanoid from chosen inputs and measures where its joints and skin end up in the world.
 * The gait test needs no figure and feeds HumanLocomotion with displacements. The others share a
 * fixture that builds a person with a visual below it, finds the joints and then creates the
 * motion that moves them. Tests move the person as the game would and check the visual, whose
 * local position and rotation carry jumps and falls.
 */
#include "content/Content.h"
#include "content/people/Humanoid.h"
#include "engine/physics/Walker.h"
#include "engine/render/SkinRenderer.h"
#include "game/characters/body/GroundedBodyPose.h"
#include "game/characters/body/HumanFallMotion.h"
#include "game/characters/body/HumanJumpMotion.h"
#include "game/characters/body/HumanLocomotion.h"
#include "game/characters/body/HumanMotion.h"
#include "game/characters/body/KneeBends.h"
#include "game/shared/Layers.h"
#include "support/EngineTest.h"
#include "support/Obstacles.h"

namespace Zolvan {
namespace {

TEST(HumanLocomotion, TheCycleFollowsTheDistanceAndTheFiguresSize)
{
    struct Case {
        Vec3 velocity;
        float yawRate;
        float scale;
        float cycle;
        float amount;
    };
    // Each case lasts 50 * 0.02 = 1 s. Half a metre is 0.5 / 1.22 = 0.41 of a cycle, or twice that
    // at half size. Walking back 1 m runs the cycle down from 1 to 0.18, and the amount, 1 / 0.65,
    // is capped at 1. Turning on the spot at 90 degrees a second moves the feet a little; 20 does
    // not.
    const Case cases[] = {
        {{0, 0, 0.5}, 0, 1, 0.5f / 1.22f, 0.5f / 0.65f},
        {{0, 0, 0.5}, 0, 0.5f, 1 / 1.22f, 0.5f / 0.65f},
        {{0, 0, -1}, 0, 1, 1 - 1 / 1.22f, 1},
        {{}, 90, 1, 0.45f, 0.17f},
        {{}, 20, 1, 0, 0},
    };
    for (const Case& each : cases) {
        HumanLocomotion gait;
        for (int frame = 0; frame < 50; ++frame)
            gait.Step(each.velocity / 50, {}, each.yawRate / 50, 0.02f, true, each.scale);
        EXPECT_NEAR(gait.Cycle(), each.cycle, 0.005);
        EXPECT_NEAR(gait.Amount(), each.amount, 0.005);
        EXPECT_NEAR(gait.MoveYaw(), 0, 0.01);

        gait.Step({3, 0, 0}, {}, 0, 0.5f, true, 1);
        EXPECT_EQ(gait.Amount(), 0) << "a teleport is no stride";
    }
}

class BodyMotion : public EngineTest {
protected:
    // The joints must be found before the motion is created from them, which is why motion is an
    // optional filled in here.
    BodyMotion()
    {
        RegisterContent();
        AddGround();
        joints.FindJoints(figure);
        motion.emplace(figure, joints);
    }

    // Bakes the skin in its current pose, so the result is the real lowest vertex in world space
    // and not a joint's height.
    float LowestPoint() const
    {
        const auto& garment = figure.Find("GarmentLOD0")->Require<SkinRenderer>();
        float lowest = Math::Infinity;
        for (const Vec3& vertex : garment.Bake().positions)
            lowest = std::min(lowest, garment.Object().PointToWorld(vertex).y);
        return lowest;
    }

    // Declared before figure, because members are initialised in this order and the visual is
    // added to person.
    SceneObject& person = SceneObject::Create("Person");
    SceneObject& figure = AddHumanoid(person, "Visual");
    HumanJoints joints;
    std::optional<HumanMotion> motion;
};

TEST_F(BodyMotion, ASquatLowersTheHipsAndLeavesTheFeetOnTheFloor)
{
    for (const double time : {0.3, 0.6, 0.98}) {
        // Returns to the standing pose first, so that the bends of successive times do not add up.
        motion->Apply({});
        KneeBends{.hip = -40, .knee = 75}.Apply(figure, joints, time);
        EXPECT_NEAR(LowestPoint(), 0, 0.035) << time;
    }
    EXPECT_LT(joints.leftLeg->Position().y, 0.8f);
}

TEST_F(BodyMotion, APlantedFootNeitherSlidesNorFloats)
{
    const SceneObject& ankle = *figure.Find("leftLeg/Knee/Ankle");
    for (const float speed : {1.0f, 3.0f, 5.0f}) {
        std::optional<Vec3> planted;
        for (float cycle = 0; cycle < Gait::Stance(speed); cycle += 0.02f) {
            // The body advances by the distance that belongs to this part of the cycle. The
            // planted foot must swing back by as much to stay where it is in the world.
            person.SetPosition(Vec3::Forward * (cycle * Gait::StrideLength(speed)));
            motion->Apply({.cycle = cycle, .amount = 1, .speed = speed});
            // Keeps the ankle's first position of each stance, so drift is measured from the start
            // and cannot hide in small steps.
            planted = planted.value_or(ankle.Position());
            EXPECT_LT(Distance(ankle.Position(), *planted), 0.012f) << speed << " m/s at " << cycle;
        }
    }
    motion->Apply({});
    EXPECT_NEAR(LowestPoint(), 0, 0.01);
}

TEST_F(BodyMotion, TheHeadTurnsOnlySoFarAndTheEyesBlink)
{
    motion->Apply({.time = 0, .lookYaw = 170, .turn = 1});
    EXPECT_NEAR(figure.Find("HeadRig")->Yaw(), 35, 0.5);
    // Pairs of time and eyelid height: 0.025 is open and 1 is shut. One blink peaks at 0.095 s,
    // and another is under way at 3.795 s.
    for (const auto& [time, lid] : {Vec2{0, 0.025}, {0.095, 1}, {2, 0.025}, {3.795, 0.922}}) {
        motion->Apply({.time = time});
        EXPECT_NEAR(figure.Find("HeadRig/LeftEyelid")->LocalScale().y, lid, 0.002) << time;
    }
}

TEST_F(BodyMotion, AJumpShowsButAKerbDoesNot)
{
    HumanJumpMotion jump(figure);
    // A twentieth of a second off the ground with hardly any fall is a kerb: neither an air pose
    // nor a landing dip may follow.
    jump.Apply(false, -0.5f, false, 0.05f);
    jump.Apply(true, 0, false, 0.1f);
    EXPECT_EQ(jump.AirBlend(), 0);
    EXPECT_EQ(figure.LocalPosition().y, 0);

    // Rising at 5 brings in the whole air pose within 0.08 s, and the landing after it sinks the
    // figure by 5.5 cm.
    jump.Apply(false, 5, false, 0.08f);
    EXPECT_EQ(jump.AirBlend(), 1);
    jump.Apply(true, 0, false, 0.1f);
    EXPECT_NEAR(figure.LocalPosition().y, -0.055, 0.001);
}

TEST_F(BodyMotion, WhereverAWalkerStandsIsGroundAndTheWallBesideAJumpIsNot)
{
    constexpr float Top = 1;
    auto& walker = person.Add<Walker>();
    walker.SetCenter(Vec3::Up * (walker.Height() / 2));
    for (const int layer : {Layers::Environment, Layers::Vehicle}) {
        BoxCollider& block = AddBox(Vec3::Up * (Top / 2), {4, Top, 4});
        block.Object().SetLayer(layer);
        // The block ends at x = 2, so 0.29 leaves the walker's centre beyond the edge while its
        // rim still rests on top. GroundBelow has to agree with the walker there.
        for (const float pastTheEdge : {-1.0f, 0.1f, 0.2f, 0.29f}) {
            walker.Teleport({2 + pastTheEdge, Top + 0.1f, 0});
            walker.Move(Vec3::Down * 0.5f);
            ASSERT_TRUE(walker.Grounded()) << pastTheEdge;
            EXPECT_TRUE(HumanJumpMotion::GroundBelow(person.Position())) << pastTheEdge;
        }
        // Halfway up the block and pressed against its side: neither the wall nor the floor half a
        // metre below counts as ground.
        walker.Teleport({2.5f, Top / 2, 0});
        walker.Move(Vec3::Left * 0.5f);
        EXPECT_FALSE(HumanJumpMotion::GroundBelow(person.Position()));
        // Removed at once, since the next layer's block takes the same place.
        block.Object().DestroyNow();
    }
}

TEST_F(BodyMotion, AFallEndsOnTheGroundAndARecoveryOnTheFeet)
{
    HumanFallMotion fall(figure);
    fall.Begin(1);
    fall.Apply(2, 0, true, {}, true);
    EXPECT_NEAR(figure.LocalPosition().y, 0.3, 0.001);
    const Quat inFlight = figure.Rotation();
    fall.Apply(2.01f, 0, false, {}, true);
    EXPECT_LT(Angle(figure.Rotation(), inFlight), 1) << "it settles from the pose it landed in";

    fall.Apply(2.4f, 0, false, {}, true);
    EXPECT_LT(figure.Up().z, -0.95f);
    // Time stands still while recovery goes from lying to standing, so the clearance has to hold
    // through the whole rise.
    for (const float recovery : {0.0f, 0.3f, 0.6f, 1.0f}) {
        fall.Apply(2.4f, recovery, false, {}, true);
        EXPECT_NEAR(figure.Require<GroundedBodyPose>().LastClearance(), 0.015, 0.001);
        EXPECT_NEAR(LowestPoint(), 0.02, 0.03) << recovery;
    }
    EXPECT_GT(figure.Up().y, 0.999f);
}

TEST_F(BodyMotion, ABodyWithNoGroundUnderItIsLeftWhereItIs)
{
    // Ten metres above the floor, the body must not be pulled down to it.
    person.SetPosition({0, 10, 0});
    GroundedBodyPose::Place(figure, 1);
    EXPECT_EQ(figure.LocalPosition(), Vec3::Zero);
}

} // namespace

} // namespace Zolvan
