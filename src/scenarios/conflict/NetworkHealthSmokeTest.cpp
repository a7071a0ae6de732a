/*
 * Plays one scenario from two sides, a host that falls unconscious and a client that revives it,
 * and checks the health rules on both. The two follow each other mostly through game state: the
 * number of players, where the host stands, whether the door is open, and how many requests the
 * server has refused. A step added to one side can therefore stall or mislead the other. Two
 * further flags replace the scenario with a preview that stays open or with the checks of a
 * release build.
 */
#include "engine/core/Application.h"
#include "engine/core/CommandLine.h"
#include "engine/os/Window.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiGraphic.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/conflict/health/NetworkDamageZone.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/health/PlayerLifePresentation.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/interaction/NetworkDoor.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "hud/views/HealthView.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {
namespace {

constexpr const char* PreviewFlag = "-zolvan-health-preview";
constexpr const char* ReleaseFlag = "-zolvan-release-health-smoke";
constexpr const char* RecoveryButtonPath = "SafeArea/ConnectionPanel/DevelopmentRecoveryButton";
// The client says it and the host waits to hear it, so both sides have to use the same text.
constexpr const char* SawRevival = "saw the revival";

// Two metres short of `InZone`. A player turned by 180 degrees faces -z, so driving forward from
// here leads into the zone.
constexpr Vec3 BeforeZone{-6, 0.05, -4};
constexpr Vec3 InZone{-6, 0.05, -6};
constexpr Vec3 DoorSpot{0, 0.05, -6.4};
/// These two are 2 m apart, with the screen wall between.
constexpr Vec3 BeforeWall{0, 0.05, 2};
constexpr Vec3 BehindWall{0, 0.05, 4};
/// Where the host waits to be revived.
constexpr Vec3 OpenFloor{-1, 0.05, -4};

constexpr Vec2 FullForward{0, 100};
// The two fingers have different ids, so that the drag that looks around is not taken for the one
// on the stick.
constexpr int StickPointer = 8;
constexpr int LookPointer = 9;

/// Damage, unconsciousness and revival between a host and a client in the starter room.
class NetworkHealthSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        // The special flags are looked at before the mode, so with either of them neither side of
        // the scenario runs.
        if (CommandLine::Has(ReleaseFlag))
            return Release();
        if (CommandLine::Has(PreviewFlag))
            return Preview();
        return mode == "host" ? Host() : Client();
    }

    Routine Host()
    {
        co_await Join(*ui->hostButton, 1);
        Check(Health() == 100 && health->MaximumHealth() == 100 && health->IsAlive(),
              "INITIAL_MAX_ALIVE");
        Check(health->ApplyDamageOnServer(25) && Health() == 75, "SERVER_DAMAGE");
        // From 75 points, adding INT32_MAX would overflow an int, so the sum has to be limited
        // without being formed that way.
        Check(health->HealOnServer(INT32_MAX) && Health() == 100, "HEAL_CLAMP_NO_OVERFLOW");
        Check(!health->ApplyDamageOnServer(-1) && !health->HealOnServer(-1),
              "REJECT_NEGATIVE_AMOUNTS");
        // Counting starts here with the player alive, so the fall makes 1, the revival 2, the
        // second fall 3 and the second revival 4.
        health->LifeStateChanged.Subscribe(*this, [this] { ++transitions; });

        co_await CollapseInZone();
        co_await CheckUnconscious();
        co_await CheckOwnRequestsRefused();
        // This takes the host out of the damage zone and also puts the wall between it and
        // `BehindWall`, where the client will try to help.
        co_await Warp(BeforeWall, 0);
        Check(Zone().TrackedPlayers() == 0, "ZONE_EXIT_CLEARS");
        Mark("HOST_READY_UNCONSCIOUS");

        co_await BeRevived();
        co_await BeRevivedAfterReconnect();

        // The client's last act is to stand in the zone for one tick, from 100 to 75, and then
        // disconnect.
        co_await Until([&] { return RemoteHealth().CurrentHealth() == 75; });
        Check(Zone().TrackedPlayers() == 1, "REMOTE_PLAYER_ZONE_DAMAGE");
        co_await AwaitPlayers(1);
        // The client disconnects while still inside, so the zone has to forget a player who never
        // walked out.
        co_await CheckAfter(
            0.3, [&] { return Zone().TrackedPlayers() == 0; }, "DISCONNECT_PRUNES_ZONE");
        health->LifeStateChanged.Unsubscribe(*this);
        co_await PressDisconnect();
    }

    Routine CollapseInZone()
    {
        health->Changed.Subscribe(*this, [this] {
            ticks.push_back(Health());
            tickTimes.push_back(Clock::Game());
        });
        co_await Warp(BeforeZone, 180);
        // The zone is entered by the real motor and not by a warp, so its colliders pass the edge
        // as they would in play.
        co_await Drive(0.47);
        co_await UntilHealthIs(75);
        // The body has several colliders in the zone but must count as one player, or a tick would
        // take more than 25 points.
        Check(Zone().TrackedColliders() > 1 && Zone().TrackedPlayers() == 1,
              "MULTIPLE_COLLIDERS_ONE_OCCUPANT");
        co_await UntilHealthIs(0);
        // Ends the log here, so that later revivals and damage add nothing to the four values
        // compared below.
        health->Changed.Unsubscribe(*this);

        Check(ticks == std::vector{75, 50, 25, 0}, "ZONE_25_PER_SECOND_COMPOUND_COLLIDERS");
        // Four ticks give three intervals, so the loop starts at the second.
        for (size_t i = 1; i < tickTimes.size(); ++i) {
            const double interval = tickTimes[i] - tickTimes[i - 1];
            Check(interval >= 0.85 && interval < 1.25, "ZONE_TICK_INTERVAL");
        }
        Check(Health() == 0 && transitions == 1, "ZERO_UNCONSCIOUS_SINGLE_TRANSITION");
        // At zero both ordinary damage and ordinary healing are refused; coming back takes a
        // revival or the development recovery.
        Check(!health->ApplyDamageOnServer(INT32_MAX) && !health->HealOnServer(100) &&
                  transitions == 1,
              "NO_REPEATED_TRANSITION_OR_ORDINARY_HEAL");
    }

    Routine CheckUnconscious()
    {
        Check(!player->motor->Enabled() && !interactor->Enabled() && !interactor->View()->IsShown(),
              "UNCONSCIOUS_ACTIONS_DISABLED");
        HealthView& view = Own<HealthView>();
        Check(view.UnconsciousPanelVisible() && view.Caption() == "0 / 100",
              "UNCONSCIOUS_LOCAL_UI");

        const Vec3 position = player->Position();
        HoldJoystick(FullForward, StickPointer);
        co_await Seconds(0.3);
        Check(player->joystick->Value().LengthSquared() < 1e-10f &&
                  Distance(player->Position(), position) < 0.01f,
              "UNCONSCIOUS_CANNOT_MOVE");

        const Quat rotation = Camera::Main()->Rotation();
        // The finger starts at 70% of the width and half the height, and is then dragged 150 to
        // the right.
        PointerEvent finger{.pointerId = LookPointer, .position = Window::Size() * Vec2{0.7, 0.5}};
        player->lookArea->OnPointerDown(finger);
        finger.delta = {150, 0};
        finger.position += finger.delta;
        player->lookArea->OnDrag(finger);
        // Gives the drag two frames to reach the camera before its rotation is compared.
        co_await NextFrame();
        co_await NextFrame();
        player->lookArea->OnPointerUp(finger);
        Check(player->lookArea->Enabled() && Camera::Main()->Enabled() &&
                  Angle(Camera::Main()->Rotation(), rotation) > 1,
              "UNCONSCIOUS_CAMERA_LOOK_WORKS");

        Press("NetworkMenuButton");
        Check(ui->PanelVisible(), "UNCONSCIOUS_MENU_WORKS");
        Press("NetworkMenuButton");
        // A graphic that took hits could swallow touches meant for the menu or the look area.
        for (const Ref<UiGraphic>& graphic : AllBelow<UiGraphic>(view))
            Check(!graphic->takesHits, "HEALTH_UI_NO_RAYCAST");
    }

    Routine CheckOwnRequestsRefused()
    {
        int rejected = interactor->ServerRejectedRequests();
        co_await RefusedRequest(player, 0.4);
        Check(interactor->ServerRejectedRequests() > rejected && Health() == 0,
              "SERVER_REJECT_SELF_WHILE_UNCONSCIOUS");

        // The host now stands at the door, so distance cannot be what gets the request refused.
        co_await Warp(DoorSpot, 180);
        rejected = interactor->ServerRejectedRequests();
        co_await RefusedRequest(Door(), 0.4);
        Check(!Door().IsOpen() && interactor->ServerRejectedRequests() > rejected,
              "SERVER_REJECT_UNCONSCIOUS_DOOR");
    }

    Routine BeRevived()
    {
        co_await AwaitPlayers(2);
        const Ref<PlayerInteractor> other = RemotePlayer()->interactor;
        // More than one means both of the client's vain attempts, from afar and through the wall.
        // Moving earlier would spoil the second.
        co_await Until([&] { return other->ServerRejectedRequests() > 1; });
        Check(Health() == 0, "SERVER_REJECT_FAR_AND_WALL");

        // Also a signal: the client waits for the host's z to drop below -3, and this spot is at
        // -4.
        co_await Warp(OpenFloor, 0);
        co_await Until([&] { return health->IsAlive(); });
        Check(Health() == 30 && transitions == 2, "REVIVE_30_ON_HOST");
        Check(player->motor->Enabled() && interactor->Enabled() &&
                  !Own<HealthView>().UnconsciousPanelVisible(),
              "REVIVE_RESTORES_CONTROLS_UI");
        co_await Drive(0.25);

        // Opening the door tells the client to send its next two requests, which bring the
        // refusals from two to four.
        co_await UseDoor(true);
        Check(other->ServerAcceptedRequests() == 1, "SINGLE_REVIVE_ACCEPTED");
        co_await Until([&] { return other->ServerRejectedRequests() > 3; });
        Check(Health() == 30 && RemoteHealth().CurrentHealth() == 100,
              "SERVER_REJECT_ALREADY_ALIVE_AND_SELF");
    }

    Routine BeRevivedAfterReconnect()
    {
        co_await AwaitPlayers(1);
        // From 30 points this must stop at 0. It is the third transition, and the coming revival
        // the fourth; a handler doubled by the reconnection would push the count higher.
        health->ApplyDamageOnServer(INT32_MAX);
        Check(Health() == 0, "DAMAGE_CLAMP_ZERO");
        co_await Warp(OpenFloor, 0);
        co_await AwaitPlayers(2);
        co_await Until([&] { return health->IsAlive(); });
        Check(Health() == 30 && transitions == 4, "RECONNECT_NO_DUPLICATED_LIFE_HANDLERS");
        // The client checks for exactly 30 points after its help. Recovering to 100 before it has
        // reported could make that check fail.
        co_await Heard(SawRevival);

        const Ref<SceneObject> button = Object().Find(RecoveryButtonPath);
        Check(button->ActiveSelf() && NetworkHealth::DevelopmentRecoveryAllowed(),
              "DEV_BUTTON_AVAILABLE");
        button->Require<UiButton>().Click();
        co_await UntilHealthIs(100);
        // Going from 30 to 100 happens while alive, so no transition is added.
        Check(transitions == 4, "DEV_OWN_FULL_RECOVERY");
        // The shut door is what the client waits for before it enters the zone.
        co_await UseDoor(false);
    }

    Routine Client()
    {
        co_await Join(*ui->clientButton, 2);
        Ref<NetworkHealth> victim = RemoteHealth();
        Check(victim->CurrentHealth() == 0 && !victim->IsAlive() && Labelled(*victim),
              "LATE_JOIN_UNCONSCIOUS_LABEL");
        // On a client these methods return false and leave the health to the server.
        Check(!victim->ApplyDamageOnServer(25) && !victim->ReviveOnServer() &&
                  !health->HealOnServer(25),
              "CLIENT_CANNOT_WRITE_HEALTH");

        co_await RefusedRequest(victim, 0.5);
        Check(victim->CurrentHealth() == 0, "FAR_REVIVE_REJECTED");
        // Only 2 m from the victim, so that the wall is the reason for the refusal and not the
        // distance.
        co_await Warp(BehindWall, 180);
        Check(!interactor->View()->IsShown(), "WALL_HINT_HIDDEN");
        co_await RefusedRequest(victim, 0.5);
        Check(victim->CurrentHealth() == 0, "WALL_REVIVE_REJECTED");

        co_await Until([&] { return victim->Position().z < -3; });
        co_await Help(victim);
        co_await Until([&] { return Door().IsOpen(); });
        // The host went to the door after its revival, so the client has to come close again.
        co_await StandBefore(victim);
        co_await RefusedRequest(victim, 0.5);
        co_await RefusedRequest(player, 0.5);
        Check(victim->CurrentHealth() == 30 && Health() == 100, "ALIVE_AND_SELF_REJECTED");

        co_await PressDisconnect(1.5);
        co_await Join(*ui->clientButton, 2);
        // The earlier reference belongs to the connection that was closed, so the victim is looked
        // up anew.
        victim = RemoteHealth();
        Check(Health() == 100 && victim->CurrentHealth() == 0 && Labelled(*victim),
              "RECONNECT_INITIAL_SNAPSHOTS");
        co_await Help(victim);
        Say(SawRevival);

        co_await Until([&] { return victim->CurrentHealth() == 100; });
        co_await Until([&] { return !Door().IsOpen(); });
        co_await Warp(InZone, 0);
        co_await UntilHealthIs(75);
        Check(Own<HealthView>().Caption() == "75 / 100", "REMOTE_OWNER_UI_SYNC");
        co_await PressDisconnect();
    }

    Routine Preview()
    {
        co_await Join(*ui->hostButton, 1);
        co_await Warp(BeforeZone, 180);
        Mark("PREVIEW_READY");
        StayUp();
    }

    Routine Release()
    {
        Check(!Application::IsDevelopmentBuild() && !NetworkHealth::DevelopmentRecoveryAllowed(),
              "RELEASE_COMPILED_POLICY");
        // A release build does not fill the login panel in by itself.
        TypeCredentials(Credentials::FromEnvironment());
        co_await Join(*ui->hostButton, 1);
        Check(!Object().Find(RecoveryButtonPath)->ActiveSelf(), "RELEASE_BUTTON_HIDDEN");

        co_await Warp(InZone, 0);
        co_await UntilHealthIs(0);
        // Calls the RPC directly, past the hidden button, to show that the server itself refuses.
        auto& requestRecovery = TestAccess::DevelopmentRecoveryServerRpc(*health);
        requestRecovery();
        co_await Seconds(1);
        Check(Health() == 0 && !health->IsAlive(), "RELEASE_SERVER_REJECTS_RAW_RECOVERY_RPC");
        co_await PressDisconnect();
    }

    Routine Join(Ref<UiButton> button, size_t players)
    {
        button->Click();
        co_await AwaitPlayers(players);
        // Taken afresh at each join, since a reconnection brings a new player. The other helpers
        // rely on both being set.
        health = player->health;
        interactor = player->interactor;
    }

    Routine Drive(double seconds)
    {
        const Vec3 from = player->Position();
        co_await DriveJoystick(FullForward, seconds, StickPointer);
        // The shortest drive lasts 0.25 seconds, so it needs an average of 1.6 m/s to pass.
        Check(Distance(player->Position(), from) > 0.4f, "REAL_MOTOR_MOVEMENT");
    }

    Routine UseDoor(bool toOpen)
    {
        co_await Warp(DoorSpot, 180);
        // The request does not say whether to open or shut; `toOpen` is only what is awaited. The
        // door has to stand the other way beforehand.
        interactor->RequestInteraction();
        co_await Until([&] { return Door().IsOpen() == toOpen; });
    }

    Routine StandBefore(Ref<NetworkHealth> victim)
    {
        // Stands 1.8 m on the +z side and faces back along -z. For a victim at z = -4 that is z =
        // -2.2.
        return Warp(victim->Position() + Vec3::Forward * 1.8f, 180);
    }

    Routine Help(Ref<NetworkHealth> victim)
    {
        co_await StandBefore(victim);
        const Ref<InteractionView> view = interactor->View();
        Check(view->IsShown() && view->Caption() == "Оказать помощь", "REVIVE_HINT");
        view->ActionButton()->Click();
        co_await Until([&] { return victim->IsAlive(); });
        Check(victim->CurrentHealth() == 30 && !Labelled(*victim), "REVIVE_30_ON_CLIENT");
    }

    Wait UntilHealthIs(int points)
    {
        // Waits for exact equality, so a value that is skipped or passed between two looks is
        // missed.
        return Until([this, points] { return Health() == points; });
    }
    int Health() const { return health->CurrentHealth(); }
    NetworkHealth& RemoteHealth() const { return *RemotePlayer()->health; }
    NetworkDamageZone& Zone() const
    {
        return *Single(network->Client().Objects().With<NetworkDamageZone>());
    }
    NetworkDoor& Door() const { return *Single(network->Client().Objects().With<NetworkDoor>()); }
    static bool Labelled(const NetworkHealth& body)
    {
        return body.Require<PlayerLifePresentation>().LabelVisible();
    }

    Ref<NetworkHealth> health;
    Ref<PlayerInteractor> interactor;
    int transitions = 0;
    // Filled together with `tickTimes`, one entry for each change of health, so equal indices
    // belong together.
    std::vector<int> ticks;
    std::vector<double> tickTimes;
};

const bool registered =
    SmokeRegistry::Add<NetworkHealthSmokeTest>({.flag = "-zolvan-health-smoke",
                                                .otherFlags = {PreviewFlag},
                                                .releaseFlag = ReleaseFlag,
                                                .word = "HEALTH",
                                                .deadline = 100,
                                                .deadlineFormat = "ZOLVAN_HEALTH_TIMEOUT",
                                                .failureFormat = "ZOLVAN_HEALTH_FAILED {}"});

} // namespace

} // namespace Zolvan
