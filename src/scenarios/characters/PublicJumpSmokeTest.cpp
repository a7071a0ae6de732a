/*
 * Tests jumping in a public game from both ends, in two processes that play different roles. The
 * jumper creates a character and goes through a fixed series of jumps, while the observer, chosen
 * by a command line flag, creates none and only watches the other body. The roles are linked by
 * the jumper's display name, which is how the observer finds its target. On the jumper's side
 * Script must fill in motor and visual first, since the later routines read them. The flight
 * routines sample height frame by frame and judge the peak once their time is up.
 */
#include "engine/core/CommandLine.h"
#include "engine/core/Text.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Walker.h"
#include "game/characters/body/CharacterVisual.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/shared/Layers.h"
#include "scenarios/characters/Measures.h"
#include "scenarios/characters/Steering.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestProfile.h"

namespace Zolvan {
namespace {

// Both roles depend on this exact text: the jumper creates its character under it and the observer
// compares display names with it.
constexpr const char* JumperName = "Проверка Прыжка";
/// Gives the observer time to find the jumper.
constexpr double PauseBeforeJumping = 8;

/// A player jumps on the spot, on the run, in the menu and under a ceiling, and another watches.
class PublicJumpSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = ShotStyle::Silent("jump-{}.png");
        Check(Silent(), "SILENT");
        co_await JoinPublicGame("jump-fixture.json");
        // The observer leaves here with motor and visual still unset, so Observe must not call
        // Poised or anything else that reads them.
        if (CommandLine::Has("-zolvan-jump-observer"))
            co_return co_await Observe();

        Own<NetworkIdentity>().Create(TestProfile(JumperName, 1));
        co_await Until([this] { return Own<NetworkIdentity>().Created(); }, "TEST_CHARACTER", 30);
        hud->Close();
        motor = player->motor;
        visual = Own<CharacterVisual>();
        co_await Until([this] { return Poised(); }, "GROUNDED_READY", 30);
        co_await Seconds(PauseBeforeJumping);

        const auto button = hud->JumpButton();
        Check(button && button->Object().ActiveInHierarchy() && button->interactable,
              "JUMP_BUTTON_READY");
        co_await Jump(false);
        co_await Seconds(0.5);
        co_await Jump(true);
        co_await TryInMenu();
        co_await JumpUnderCeiling();
        co_await Seconds(0.25);

        Check(visual->AirBlend() < 0.01f && visual->MotionBlend() < 0.01f,
              "LANDING_RETURNS_TO_IDLE");
        Check(player->health->IsAlive(), "PLAYER_ALIVE");
        co_await Shot("landed");
    }

    // Runs one whole jump and then waits 0.4 s more. A request kept from mid-air would have the
    // player off the ground again by then, and Poised would be false.
    Routine Jump(bool moving)
    {
        co_await Until([this] { return motor->CanJump(); }, "READY_NEXT_JUMP", 30);
        co_await Fly(moving);
        co_await Seconds(0.4);
        Check(Poised(), "NO_AUTOREPEAT_AFTER_LANDING");
    }

    Routine Fly(bool moving)
    {
        const Vec3 start = player->Position();
        // Must live as long as the flight, because its exit action runs when this routine ends.
        // The movement below is set while it is held.
        const OnExit steering = TakeStick(motor);
        motor->DevelopmentMovement = {0, moving ? 1 : 0};
        hud->JumpButton()->Click();

        float rise = 0;
        float airPose = 0;
        bool risen = false;
        bool pictureWanted = !moving;
        for (const double end = Clock::Game() + 1.4; Clock::Game() < end;) {
            rise = std::max(rise, player->Position().y - start.y);
            airPose = std::max(airPose, visual->AirBlend());
            // The exchange returns the old value, so the body runs on one frame, the first above
            // 0.25. The height test has to come first, or the flag would be set while still on the
            // ground.
            if (rise > 0.25f && !std::exchange(risen, true)) {
                Check(!motor->CanJump(), "NO_AIR_JUMP");
                // The result is ignored on purpose: a second jump granted here would show up as a
                // peak above 1.12 or as a failed Poised check in Jump.
                motor->RequestJump();
            }
            if (rise > 0.65f && std::exchange(pictureWanted, false))
                co_await Shot("air");
            co_await NextFrame();
        }

        const std::string_view kind = Text::Flag(moving);
        // A peak of 0.9 passes, while 0.5 is too weak a jump and 1.2 too high for a single one.
        Check(risen && rise > 0.6f && rise < 1.12f, fmt::format("JUMP_HEIGHT_{}_{}", kind, rise));
        Check(airPose > 0.8f, fmt::format("AIR_POSE_{}", kind));
        Check(motor->Grounded() && std::abs(player->Position().y - start.y) < 0.15f,
              fmt::format("LANDED_{}", kind));
        if (moving)
            Check(FlatDistance(player->Position(), start) > 2, "MOVING_JUMP");
    }

    // RequestJump has to be refused and also forgotten. The refused call made while the menu is
    // open is what the last check relies on: had it been queued, the player would be in the air
    // 0.25 s after the menu closes.
    Routine TryInMenu()
    {
        hud->Open();
        co_await NextFrame();
        Check(!motor->RequestJump() && !motor->CanJump(), "MENU_BLOCKS_JUMP");
        Check(!hud->JumpButton()->Object().ActiveInHierarchy(), "MENU_HIDES_BUTTON");
        hud->Close();
        co_await Until([this] { return motor->CanJump(); }, "RESUME_READY", 30);
        co_await Seconds(0.25);
        Check(motor->Grounded(), "MENU_DID_NOT_QUEUE_JUMP");
    }

    Routine JumpUnderCeiling()
    {
        const Walker& body = *player->characterController;
        const Vec3 start = player->Position();
        const Ref<SceneObject> ceiling = SceneObject::Create("JumpTestCeiling");
        // Holds its own reference and runs however the routine ends, so the ceiling does not stay
        // in the world after it.
        const OnExit remove([ceiling] { ceiling->Destroy(); });
        ceiling->SetLayer(Layers::Environment);
        // Places the box centre 0.24 above the top of the body. With a thickness of 0.2, half of
        // it reaches down, which leaves a gap of 0.24 - 0.1 = 0.14 to rise through.
        ceiling->SetPosition(start + Vec3::Up * (body.Center().y + body.Height() / 2 + 0.24f));
        ceiling->Add<BoxCollider>().SetSize({4, 0.2, 4});

        Check(motor->RequestJump(), "CEILING_JUMP_REQUEST");
        float rise = 0;
        for (const double end = Clock::Game() + 1.2; Clock::Game() < end;) {
            co_await NextFrame();
            rise = std::max(rise, player->Position().y - start.y);
        }
        // The upper bound lies below the 0.6 that Fly demands of a free jump, so passing means the
        // ceiling cut the ascent short. The lower bound shows that the player left the ground at
        // all.
        Check(rise > 0.01f && rise < 0.45f && motor->Grounded(), "CEILING_STOPS_ASCENT");
    }

    Routine Observe()
    {
        const auto findJumper = [this] {
            return Objects::FindFirst<NetworkPlayer>([this](const NetworkPlayer& other) {
                return player != &other &&
                       other.Require<NetworkIdentity>().DisplayName() == JumperName;
            });
        };
        co_await Until([&] { return bool(findJumper()); }, "REMOTE_PLAYER", 120);
        const Ref<NetworkPlayer> jumper = findJumper();

        Extremes height, airPose;
        const auto rose = [&] { return height.Span() > 0.5f; };
        const auto posed = [&] { return airPose.high > 0.7f; };
        // Ends as soon as both signs have been seen, not necessarily in the same frame or the same
        // jump. Height is judged by its span, so the ground level under the jumper need not be
        // known.
        for (const double end = Clock::Real() + 35; Clock::Real() < end && !(rose() && posed());) {
            height.Note(jumper->Position().y);
            airPose.Note(jumper->Object().GetInChildren<CharacterVisual>()->AirBlend());
            co_await NextFrame();
        }
        Check(rose(), "REMOTE_ROOT_JUMPS");
        Check(posed(), "REMOTE_AIR_POSE");
        co_await Shot("observer");
    }

    bool Poised() const { return motor->Grounded() && motor->CanJump(); }

    Ref<PlayerMotor> motor;
    Ref<CharacterVisual> visual;
};

// Initialising this constant is what puts the test in the registry; its value is not needed.
const bool registered = SmokeRegistry::Add<PublicJumpSmokeTest>({.flag = "-zolvan-public-jump",
                                                                 .modeWord = ModeWord::None,
                                                                 .objectName = "PublicJumpSmoke",
                                                                 .word = "JUMP",
                                                                 .timeoutFormat = "TIMEOUT {}"});

} // namespace
} // namespace Zolvan
