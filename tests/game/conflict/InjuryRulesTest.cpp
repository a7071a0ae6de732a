/*
 * Checks the injury rules without a session, mostly as plain values. A hit point is turned into a
 * limb, the limb and the damage into masks of broken and lost limbs, and those into timers that
 * are stored with the character. Hit, Care and Normalize return a new state, so each result has to
 * be assigned to take effect. The last test covers cutting a garment mesh along the same limbs.
 */
#include "engine/scene/SceneObject.h"
#include "game/conflict/health/LimbMeshes.h"
#include "game/conflict/health/RecoveryState.h"
#include "support/EngineTest.h"

namespace Zolvan {
namespace {

using InjuryRules = EngineTest;
using enum InjuryCause;
using enum LimbInjury::Limb;

constexpr int64_t Now = 1'800'000'000;
constexpr int64_t Day = RecoveryState::Day;

TEST_F(InjuryRules, AHitIsLocatedInTheBodysOwnFrame)
{
    SceneObject& body = SceneObject::Create("Body");
    // A leg point on the middle line counts as the right leg, while an arm begins only beyond 0.12
    // to the side. Points below the feet, at head height or with a NaN coordinate belong to no
    // limb.
    const std::pair<Vec3, uint8_t> cases[] = {
        {{0, 1.56, 0}, NoLimb},     {{0, -0.01, 0}, NoLimb},          {{-0.2, 0.5, 0}, LeftLeg},
        {{0, 0.5, 0}, RightLeg},    {{0.12, 1.2, 0}, NoLimb},         {{0.13, 1.2, 0}, RightArm},
        {{-0.13, 1.2, 0}, LeftArm}, {{std::nanf(""), 0.5, 0}, NoLimb}};
    for (const auto& [point, limb] : cases)
        EXPECT_EQ(LimbInjury::Locate(body, point), limb) << point.x << " " << point.y;

    body.SetPose({10, 0, 0}, Quat::FromYaw(180));
    // The body stands at x = 10 and faces backwards, so 0.3 to the right in the world is -0.3 in
    // its own frame.
    EXPECT_EQ(LimbInjury::Locate(body, {10.3, 1.2, 0}), LeftArm);
}

TEST_F(InjuryRules, OnlyAHardVehicleHitSevers)
{
    const LimbInjury whole;
    EXPECT_EQ(whole.Hit(LeftLeg, 17, Vehicle), whole);
    EXPECT_EQ(whole.Hit(NoLimb, 200, Vehicle), whole);
    // A bullet breaks the arm but never severs it, however strong.
    EXPECT_EQ(whole.Hit(RightArm, 200, Ballistic), (LimbInjury{2, 0}));

    const LimbInjury broken = whole.Hit(LeftLeg, 74, Vehicle);
    EXPECT_EQ(broken, (LimbInjury{4, 0}));
    EXPECT_EQ(broken.WalkMultiplier(), 0.45f);
    EXPECT_FALSE(broken.Allows(CombatAction::Kick));
    EXPECT_TRUE(broken.Allows(CombatAction::Shoot));
    // From 75 on a vehicle tears the limb off, and its bit moves from broken to lost: a limb is
    // never marked as both.
    EXPECT_EQ(broken.Hit(LeftLeg, 75, Vehicle), (LimbInjury{0, 4}));
    EXPECT_EQ((LimbInjury{1, 8}).Caption(), "л. рука: перелом · пр. нога: потеря — нужен врач");
}

TEST_F(InjuryRules, TimersGrowWithHitsShrinkWithCareAndHealAtTheirEnd)
{
    RecoveryState state = RecoveryState().Hit(LeftArm, 80, Vehicle, Now);
    EXPECT_EQ(state.injuryUntil, Now + 3 * Day);
    state = state.Hit(LeftArm, 20, Blunt, Now + 5);
    EXPECT_TRUE(RecoveryState::Valid(state));
    EXPECT_EQ(state.Hit(NoLimb, 90, Vehicle, Now + Day), state);
    // The end time itself already counts as healed, one second earlier does not.
    EXPECT_EQ(state.Normalize(state.injuryUntil - 1), state);
    EXPECT_EQ(state.Normalize(state.injuryUntil), RecoveryState());

    // Care takes 21'600 s off a timer. This one has only 7200 s left, so it drops to zero instead
    // of ending in the past.
    state.armsUntil = Now + 7200;
    const RecoveryState cared = state.Care(Now);
    EXPECT_EQ(cared, (RecoveryState{.injuryUntil = state.injuryUntil - 21'600,
                                    .careAvailableAt = Now + Day}));
    EXPECT_EQ(cared.Care(Now + Day - 1), cared);
}

TEST_F(InjuryRules, BrokenStoredRecordsAreRefused)
{
    EXPECT_TRUE(RecoveryState::Valid({}));
    // In order: a bit beyond the four limbs, a limb both broken and lost, a negative mask, an
    // injury without an end time, and times out of range at either side.
    for (const RecoveryState& state : {RecoveryState{16, 0, Now},
                                       {1, 1, Now},
                                       {0, -1, Now},
                                       {1, 0, 0},
                                       {.legsUntil = -1},
                                       {.careAvailableAt = 4'102'444'801}})
        EXPECT_FALSE(RecoveryState::Valid(state));
}

TEST_F(InjuryRules, AStartedMinuteCountsWhole)
{
    const std::pair<int, const char*> cases[] = {
        {-500, "0 мин"}, {61, "2 мин"}, {3600, "1 ч 0 мин"}, {90'061, "1 д 1 ч"}};
    // 61 s is rounded up to 2 minutes. Once there are whole days, as in 90'061 s, the minutes are
    // left out.
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(RecoveryState::Remaining(Now + seconds, Now), text);
}

TEST_F(InjuryRules, ASliceAndItsRestMakeUpTheMesh)
{
    // One triangle on the chest, one on the right elbow, one on the head.
    MeshData data;
    // The second submesh stays empty, and both are expected to survive the cut so that submesh
    // numbers do not shift.
    data.submeshes.resize(2);
    for (const uint8_t bone : {1, 6, 14}) {
        for (int corner = 0; corner < 3; ++corner) {
            data.submeshes[0].push_back(static_cast<uint32_t>(data.positions.size()));
            data.positions.push_back({bone, corner, 0});
            data.boneWeights.push_back({.bones = {bone}});
        }
    }
    const Mesh garment("Coat", data);
    // True keeps the triangles of the given limbs, false keeps what remains without them. Vertices
    // that no kept triangle uses are dropped.
    const auto arm = LimbMeshes::Slice(garment, LimbInjury::Bit(RightArm), true);
    const auto rest = LimbMeshes::Slice(garment, 0b1111, false);

    EXPECT_EQ(arm->Data().positions, (std::vector<Vec3>{{6, 0, 0}, {6, 1, 0}, {6, 2, 0}}));
    EXPECT_EQ(rest->Name(), "Coat_Injured");
    EXPECT_EQ(rest->TriangleCount(), 2u);
    EXPECT_EQ(rest->SubmeshCount(), 2u);
}

} // namespace
} // namespace Zolvan
