/*
 * Measures the player's joints while a held joystick makes the figure walk, and again during a
 * punch. Both routines let game time pass and read angles at the end of a frame, then check that
 * the figure returns to idle. The walk judges the extremes over two seconds, the punch a single
 * moment, which is why only the punch has to be repeated after a slow frame.
 */
#include "game/characters/body/CharacterVisual.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/CombatPresentation.h"
#include "scenarios/characters/Measures.h"
#include "scenarios/characters/motion/MotionSmokeTest.h"

namespace Zolvan {
namespace {

constexpr int Finger = 981;
/// Farther than the knob can travel.
constexpr Vec2 FullyForward{0, 200};

} // namespace

Routine MotionSmokeTest::WalkByJoystick()
{
    const Ref<SceneObject> knee = root->Find("leftLeg/Knee");
    const Ref<SceneObject> elbow = root->Find("leftArm/Elbow");
    const Ref<SceneObject> wrist = elbow->Find("Wrist");
    // Taken before the joystick is held, so wrist turn is measured from the standing pose.
    const Quat firstWrist = wrist->LocalRotation();
    const Vec3 start = player->Position();

    HoldJoystick(FullyForward, Finger);
    Extremes kneeBend, elbowBend, wristTurn;
    for (const double end = Clock::Game() + 2; Clock::Game() < end;) {
        co_await EndOfFrame();
        kneeBend.Note(SignedPitch(*knee));
        elbowBend.Note(SignedPitch(*elbow));
        wristTurn.Note(Angle(firstWrist, wrist->LocalRotation()));
    }
    Check(Distance(start, player->Position()) > 2, "JOYSTICK_WALKS_IN_WORLD");
    // Span asks for a real swing, and the low bound forbids bending backwards: 2 to 60 degrees
    // passes, -1 to 60 fails.
    Check(kneeBend.Span() > 35 && kneeBend.low >= 0 && kneeBend.high < 135,
          "KNEE_SUPPORT_AND_SWING");
    Check(elbowBend.Span() > 12, "ELBOWS_ARTICULATE");
    Check(wristTurn.high > 3, "WRISTS_FOLLOW_GAIT");
    Check(visual->MotionBlend() > 0.8f, "WALK_BLEND_ACTIVE");
    co_await Shot("walking");

    ReleaseJoystick(Finger);
    co_await Seconds(1);
    Check(visual->MotionBlend() < 0.05f, "SMOOTH_STOP_TO_IDLE");
}

Routine MotionSmokeTest::Punch()
{
    Check(!KremlinPeaceZone::Contains(player->Position()), "COMBAT_TEST_OUTSIDE_PEACE_ZONE");
    const Ref<SceneObject> arm = root->Find("rightArm");
    // A long frame can carry the clock past the moment when the arm is raised, so the reading
    // would say nothing; the punch is played again until the frame is short enough.
    do {
        Own<CombatPresentation>().Play(CombatAction::Punch, player->Object().Forward());
        co_await Seconds(0.15);
        co_await EndOfFrame();
    } while (Clock::Delta() > LongestTellingFrame);
    Check(SignedPitch(*arm) < -45, "COMBAT_OVERLAYS_GAIT");
    co_await Seconds(0.7);
    Check(std::abs(SignedPitch(*arm)) < 15, "COMBAT_RETURNS_TO_IDLE");
}

} // namespace Zolvan
