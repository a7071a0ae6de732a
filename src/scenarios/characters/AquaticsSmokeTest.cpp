/*
 * Drives a real player through water and, for the debug account, through the air, checking state
 * after each stage. Movement goes through the joystick and a camera that Face places, because the
 * stick's direction is relative to the camera. The stages depend on their order: treading water
 * needs the walk from the bank, swimming starts from deep water, and the flight begins once the
 * player is back on land. The component references are taken after the world is entered, and every
 * later stage uses them.
 */
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "game/characters/body/CharacterVisual.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/characters/vehicles/VehicleTouchControl.h"
#include "game/population/boats/RiverVessel.h"
#include "game/session/player/AccountDebugFlight.h"
#include "game/world/environment/WorldClimate.h"
#include "hud/journal/QuestJournal.h"
#include "scenarios/harness/SmokeTest.h"

#include <boost/describe/enum_to_string.hpp>

namespace Zolvan {
namespace {

constexpr Vec3 Bank{640, -13.9, 536};
// MoveTo stops by flat distance, so the height given here does not decide the arrival.
constexpr Vec3 DeepWater{640, -17, 580};
constexpr Vec3 TopOfSlipway{640, -13.9, 537};
// Only a direction to fly in. Its height is replaced by the camera's before use.
constexpr Vec3 FarBank{2450, 0, 970};
/// From this far east the bridge stands clear of the fog.
constexpr float BridgeInSight = 2340;
constexpr Vec3 Courtyard{0, 0.1, 32};

// The stick and the climb button get different pointer ids, so that the two touches stay distinct.
constexpr int StickFinger = 810;
constexpr int ClimbFinger = 811;
/// Farther than the knob can travel.
constexpr Vec2 FullyForward{0, 200};

/// The player walks into the river, swims and climbs out. The debug account then flies over it.
class AquaticsSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        // The mode goes into the file name and the shot's own name into the braces: mode "debug"
        // gives "Logs/Aquatics/debug-treading.png".
        shot = {.path = "Logs/Aquatics/" + mode + "-{}.png",
                .phoneFile = "aquatics-{}.png",
                .leadSeconds = 0.1,
                .settleSeconds = PhoneMode() ? 0.8 : 0};
        if (!PhoneMode())
            shot.offScreenSize = {1200, 800};
        travel = {.readyLabel = "WORLD_READY", .seconds = 40, .arrivalLabel = "ARRIVED"};
        if (!PhoneMode())
            Press("ClientButton");
        co_await EnterWorld("AUTHENTICATED_WORLD", 90);
        // Looked up only now, since the player they belong to is there once the world has been
        // entered.
        swimming = Own<PlayerSwimming>();
        flight = Own<AccountDebugFlight>();
        visual = Own<CharacterVisual>();
        co_await Seconds(1);

        // The mode tells which account is expected, and the granted right must agree with it. A
        // suffix is enough, so a longer mode name may end in "debug".
        const bool debugAccount = mode.ends_with("debug");
        Check(flight->Allowed() == debugAccount, "ACCOUNT_GRANT");
        Check(hud->DebugButton()->Object().ActiveSelf() == debugAccount, "ACCOUNT_BUTTON");
        // Both halves matter: the request must be refused, and flight must not have begun in spite
        // of that.
        if (!debugAccount)
            Check(!flight->Toggle() && !flight->Active(), "OTHER_ACCOUNT_CANNOT_FLY");
        Daylight();
        co_await FindWaterInJournal();

        co_await Travel(Bank);
        co_await TreadWater();
        co_await Swim();
        co_await ClimbOut();
        co_await WatchVessels();
        if (debugAccount)
            co_await Fly();

        co_await Travel(Courtyard);
        Check(!swimming->Swimming(), "DRY_COURTYARD");
        WorldClimate::Active()->ClearPreview();
    }

    Routine FindWaterInJournal()
    {
        QuestJournal& journal = Own<QuestJournal>();
        journal.Toggle();
        // Looks for the Russian text "Descent to the water" in the listing. Rewording that journal
        // entry means changing it here too. The entry may take up to three seconds to appear.
        co_await Until([&] { return Text::Contains(journal.Listing(), "Спуск к воде"); },
                       "WATER_ACCESS_IN_JOURNAL", 3);
        journal.Close();
    }

    Routine TreadWater()
    {
        co_await MoveTo(DeepWater, 40);
        const float level = swimming->WaterLevel();
        // Positive when the player's origin is below the surface: a level of -15 and a height of
        // -16 give 1, within the limits checked below.
        const float depth = level - player->Position().y;
        Check(swimming->Swimming(), "WALK_INTO_WATER");
        Check(visual->SwimBlend() > 0.9f, "SWIM_BLEND");
        Check(depth > 0.8f && depth < 1.2f, "SWIM_BUOYANCY");
        Check(visual->Object().Find("HeadRig")->Position().y > level + 0.1f,
              "HEAD_ABOVE_WATER_AT_REST");
        Check(!hud->FightButton()->Object().ActiveSelf(), "COMBAT_HIDDEN_WHILE_SWIMMING");
        // Toggle answers false when it refuses. This holds for the debug account too, which may
        // otherwise fly.
        Check(!flight->Toggle(), "NO_FLIGHT_WHILE_SWIMMING");
        co_await UntilElbowTurns(2, "JOINTS_ANIMATE_AT_REST");
        co_await FramedShot("treading", player->Position() + Vec3{3, 2, 4},
                            player->Position() + Vec3::Up);
    }

    Routine Swim()
    {
        // The camera must be placed before the stick is pushed, or forward would mean wherever it
        // looked before.
        Face(Vec3::Forward);
        HoldJoystick(FullyForward, StickFinger);
        co_await Seconds(2);
        // Two seconds of swimming must have laid the body down, where 90 degrees would be quite
        // flat.
        Check(Tilt() > 60, "HORIZONTAL_FREESTYLE");
        co_await UntilElbowTurns(5, "ELBOW_RECOVERY");
        // Taken while the stick is still held, so that the picture shows a stroke and not the
        // return to rest.
        co_await FramedShot("swimming", player->Position() + Vec3{3, 2, 2},
                            player->Position() + Vec3::Up);
        player->joystick->ResetInput();
    }

    Routine ClimbOut()
    {
        co_await MoveTo(TopOfSlipway, 45);
        // Gives the swimming pose time to fade out before the blend and the tilt are checked.
        co_await Seconds(1);
        Check(!swimming->Swimming() && visual->SwimBlend() < 0.05f, "EXIT_WATER_TO_WALK");
        // The limit is 0.3 below the top of the slipway, so a player who sank through the ground
        // there would fail.
        Check(player->Position().y > -14.2f, "BANK_SEAM_SUPPORTED");
        Check(Tilt() < 2, "UPRIGHT_AFTER_SWIM");
    }

    Routine WatchVessels()
    {
        using enum RiverVesselKind;
        for (const RiverVesselKind kind : {Rowboat, Motorboat, Steamer}) {
            // The empty text is the fallback for a value without a described name. The name
            // becomes part of the labels, as in "FLEET_Rowboat".
            const std::string name = boost::describe::enum_to_string(kind, "");
            const auto fleet = Where(Objects::FindAll<RiverVessel>(),
                                     [kind](const RiverVessel& each) { return each.kind == kind; });
            // Checked first, because the lines below take the front of the fleet. Only that one
            // vessel is watched for movement.
            Check(fleet.size() == 2, "FLEET_" + name);
            const Vec3 start = fleet.front()->Position();
            co_await Seconds(0.4);
            Check(Distance(fleet.front()->Position(), start) > 0.05f, "MOVING_" + name);
        }
    }

    Routine Fly()
    {
        // Kept from before take-off, to show later that only the camera travelled.
        const Vec3 standing = player->Position();
        SceneObject& camera = player->localCamera->Object();
        co_await TakeOff();

        // The height gained in TakeOff is carried over the stop. Flight is then entered again with
        // the camera at that height, looking level at the far bank, so that full forward covers
        // distance without climbing or sinking.
        const Vec3 top = camera.Position();
        flight->Stop();
        camera.SetPosition(top);
        camera.LookAt(FarBank.WithY(top.y));
        Check(flight->Toggle(), "FLIGHT_REENTER");
        flight->Fast = true;
        HoldJoystick(FullyForward, StickFinger);
        co_await Until([&] { return camera.Position().x > 2200; }, "FLIGHT_TRAVEL", 40);
        // The stick stays held after the labelled wait, until the camera has also passed the point
        // from which the bridge can be seen.
        co_await Until([&] { return camera.Position().x > BridgeInSight; });
        player->joystick->ResetInput();

        co_await Until([] { return bool(Objects::FindByName("MillenniumMPylon")); },
                       "CAMERA_LOADS_DISTANT_CHUNKS", 40);
        // The camera is by now past x 2340 while the player stands near x 640. The slipway must
        // still exist, so loading around the camera may not cost the character its ground.
        Check(Distance(player->Position(), standing) < 0.2f, "CHARACTER_STAYS_PUT");
        Check(Objects::FindByName("SwimmingSlipway"), "CHARACTER_GROUND_RETAINED");
        co_await FramedShot("flight", camera.Position(), {2400, 20, 950});

        flight->Stop();
        co_await Seconds(0.6);
        Check(player->motor->Enabled() && !player->DebugViewing() &&
                  player->cameraController->Enabled(),
              "FLIGHT_EXIT_RESTORES_CONTROL");
    }

    Routine TakeOff()
    {
        hud->DebugButton()->Click();
        co_await NextFrame();
        // Flight takes the motor away but needs the joystick, which now steers the camera.
        Check(flight->Active() && !player->motor->Enabled() && player->joystick->Enabled(),
              "FLIGHT_CONTROLS");

        // The button is told by its caption, which begins with the Russian for "Up". Inactive
        // captions are searched as well, and Single expects exactly one match.
        const float start = player->localCamera->Position().y;
        const auto climbs = [](const VehicleTouchControl& control) {
            return control.Object()
                .GetInChildren<UiText>(Inactive::Include)
                ->text.starts_with("Вверх");
        };
        const auto up = Single(Where(AllBelow<VehicleTouchControl>(hud), climbs));
        // Pressed and released under the same pointer id, with two seconds between them in which
        // the camera must rise by more than 25.
        up->OnPointerDown({.pointerId = ClimbFinger});
        co_await Seconds(2);
        up->OnPointerUp({.pointerId = ClimbFinger});
        Check(player->localCamera->Position().y > start + 25, "FLIGHT_TOUCH_UP");
    }

    /// Walks or swims there by the joystick.
    Routine MoveTo(Vec3 goal, double seconds)
    {
        // A deadline in real time. When it passes, the exception names the place where the player
        // got stuck, which a plain timeout would not.
        const double end = Clock::Real() + seconds;
        while (FlatDistance(player->Position(), goal) >= 0.4f) {
            if (Clock::Real() > end)
                throw std::runtime_error(
                    fmt::format("Water access blocked at {}", player->Position()));
            // Aimed anew each frame, so that a current or an obstacle that pushes the player aside
            // is corrected. The loop's condition keeps the flat distance at 0.4 or more, so there
            // is always a direction to normalise.
            Face((goal - player->Position()).Flat().Normalized());
            HoldJoystick(FullyForward, StickFinger);
            co_await NextFrame();
        }
        player->joystick->ResetInput();
        co_await Seconds(0.5);
    }

    /// Puts the camera behind the player, so that the stick's forward means that direction.
    void Face(Vec3 direction)
    {
        // With the controller on, it would move the camera again and change what forward means. It
        // stays off when this returns.
        player->cameraController->SetEnabled(false);
        player->localCamera->Object().SetPose(player->Position() - direction * 4 + Vec3::Up * 3,
                                              Quat::LookRotation(direction));
    }

    // Measures the turn from the first pose, not the sum of movements, and allows three seconds
    // for it. The label is taken by value, as the coroutine needs it after waiting.
    Routine UntilElbowTurns(float degrees, std::string label)
    {
        const Ref<SceneObject> elbow = visual->Object().FindDescendant("Elbow");
        const Quat first = elbow->LocalRotation();
        co_await Until([&] { return Angle(first, elbow->LocalRotation()) > degrees; }, label, 3);
    }

    // The lean in degrees, whichever way it goes: 0 is upright and 90 is lying flat.
    float Tilt() const { return Angle(visual->Object().Up(), Vec3::Up); }

    Ref<PlayerSwimming> swimming;
    Ref<AccountDebugFlight> flight;
    Ref<CharacterVisual> visual;
};

const bool registered = SmokeRegistry::Add<AquaticsSmokeTest>({.flag = "-zolvan-aquatics-smoke",
                                                               .objectName = "AquaticsSmoke",
                                                               .word = "AQUATICS",
                                                               .deadline = 300});

} // namespace
} // namespace Zolvan
