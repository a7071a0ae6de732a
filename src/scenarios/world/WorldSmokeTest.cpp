/*
 * Joins a server as one player and checks the world it is put in, then splits by mode. A room run
 * stops after the shared checks, a host run only watches the number of players, and the other runs
 * move about, take pictures or measure before they end. Player members may be used only after
 * AwaitOwnPlayer has bound the player, which is needed again after a reconnect. The belongings
 * noted at the first join are what the return is compared with.
 */
#include "engine/audio/AudioListener.h"
#include "engine/core/Application.h"
#include "engine/core/Memory.h"
#include "engine/net/NetworkManager.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/render/DetailGroup.h"
#include "engine/ui/UiCanvas.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/conflict/health/NetworkDamageZone.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/session/connection/AccountLoginUI.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/interaction/NetworkPickupSpawner.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "game/shared/Layers.h"
#include "game/world/WorldMap.h"
#include "scenarios/harness/FrameMetrics.h"
#include "scenarios/harness/SmokeRegistry.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/world/Belongings.h"

namespace Zolvan {
namespace {

/// A walk at 4 m/s, and where it must end.
struct Probe {
    const char* label;
    Vec3 start;
    Vec3 direction;
    // Walking time, which at 4 m/s also fixes the reach. The curb probe gets 2 s, so from z -68 it
    // could come to -60 and must pass -62.
    double seconds;
    // A plain function pointer, so the lambdas in the table must not capture anything.
    bool (*arrived)(Vec3 end);
};

constexpr Probe Probes[] = {
    {"STAIRS_ASCEND", {0, 0.12, -8}, Vec3::Forward, 3.4, [](Vec3 end) { return end.y > 1.4f; }},
    {"RAMP_ASCEND", {13, 0.12, -11}, Vec3::Forward, 5, [](Vec3 end) { return end.y > 1.4f; }},
    {"CURB_PASSABLE", {64, 0.12, -68}, Vec3::Forward, 2, [](Vec3 end) { return end.z > -62; }},
    {"TREE_BENCH_CORRIDOR_CLEAR",
     {-43, 0.12, -75},
     Vec3::Forward,
     3,
     [](Vec3 end) { return end.z > -65; }},
    // Only in the west does the city's wall stand this near.
    {"WORLD_BOUNDARY_BLOCKS",
     {-100, 0.12, 0},
     Vec3::Left,
     3.2,
     [](Vec3 end) { return std::abs(end.x) < 109 && std::abs(end.z) < 109; }},
    // Named after a closed mosque, which stands open now.
    {"CLOSED_MOSQUE_ENTRY", {0, 1.8, 3}, Vec3::Forward, 2, [](Vec3 end) { return end.z > 8; }},
};

struct View {
    const char* name;
    Vec3 eye;
    Vec3 target;
};

constexpr View Views[] = {
    {"01-mosque-overview", {-57, 26, -49}, {0, 20, 32}},
    {"02-plaza-player", {0, 3, -63}, {0, 17, 32}},
    {"03-minarets", {29, 9, 1}, {0, 34, 32}},
    {"04-kremlin-territory", {-77, 23, -22}, {26, 9, 53}},
};

template <class T>
size_t CountActive()
{
    return Objects::FindAll<T>().size();
}

/// A player joins the map that the server chose, and its plaza is sound and can be walked.
class WorldSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        // The mode word is registered as optional, so an empty one can get here. It ends with exit
        // code 2 before any connection is made.
        if (mode.empty()) {
            StayUp();
            Application::Quit(2);
            co_return;
        }

        PressConnect();
        co_await AwaitOwnPlayer();
        const Ref<WorldMap> map = Objects::FindFirst<WorldMap>();
        Check(map, "SERVER_SELECTED_WORLD_LOADED");
        // Compares addresses, so it must be the very same scene and not merely an equal one.
        Check(&player->Object().GetScene() == &map->Object().GetScene(), "PLAYER_IN_SERVER_WORLD");
        // Each count must be exactly one, so a missing service fails as well as a doubled one.
        Check(CountActive<NetworkManager>() == 1 && CountActive<GameTicketAuthenticator>() == 1 &&
                  CountActive<CharacterPersistence>() == 1,
              "ONE_SERVICE_SET");
        Check(CountEnabled<Camera>() == 1 && CountEnabled<AudioListener>() == 1,
              "ONE_CAMERA_AUDIO");
        Check(!ui->Require<AccountLoginUI>().Visible(), "AUTHENTICATED_PANEL_HIDDEN");
        // The starter room is told by its missing kulSharif. It has to return here, because the
        // checks below expect the plaza.
        if (mode == "room") {
            Check(!map->kulSharif, "SERVER_SELECTED_STARTER_ROOM");
            co_return;
        }

        Check(map->kulSharif && map->spawnPoints.size() == 8, "EIGHT_PLAZA_SPAWNS");
        Check(CountActive<NetworkDamageZone>() + CountActive<NetworkPickupSpawner>() == 0,
              "NO_TECHNICAL_OBJECTS");
        Check(Own<NetworkHealth>().CurrentHealth() == 100 && !Own<NetworkCourierJob>().Active(),
              "HEALTH_AND_JOB_RESET");
        // Stored in every plaza mode, since LeaveAndReturn compares against it later. Only the
        // fixed starting value is not demanded of an android run.
        belongings = Belongings::Of(*player);
        if (mode != "android")
            Check(belongings == Belongings{50'000, 1}, "LOADED_PERSISTENT_500_MEDKIT");

        if (mode == "host")
            co_await Host();
        else
            co_await Client();
    }

    Routine Host()
    {
        Mark("HOST_READY");
        // The counts 2, 1, 2, 1 follow a client through LeaveAndReturn: it joins, drops out, comes
        // back and leaves for good. Taking a step out would make a later wait match the wrong
        // visit.
        co_await AwaitPlayers(2);
        Check(Distance(Players()[0]->Position(), Players()[1]->Position()) > 2,
              "DISTINCT_HOST_CLIENT_SPAWNS");
        co_await AwaitPlayers(1);
        co_await AwaitPlayers(2);
        Mark("LATE_RECONNECT");
        co_await AwaitPlayers(1);
    }

    Routine Client()
    {
        co_await Until(WorldReady);
        // A host running this script has checked that it owns 50'000 and 1, so an empty value read
        // from its player here shows that progress does not reach others.
        if (mode == "client")
            Check(Belongings::Of(*RemotePlayer()) == Belongings{}, "OWNER_ONLY_PROGRESS");

        const Vec3 start = player->Position();
        co_await DriveJoystick({0, 100}, 1, 901);
        // Only the distance counts, not the direction, so the check does not depend on where the
        // camera looks.
        Check(Distance(start, player->Position()) > 2, "JOYSTICK_MOVES_ON_PLAZA");

        if (mode == "capture") {
            co_await CaptureViews();
        } else if (mode == "lod") {
            co_await CaptureLods();
        } else if (mode == "client" || mode == "android") {
            co_await WalkThePlaza();
            co_await LeaveAndReturn();
        } else {
            co_await Leave();
        }
    }

    Routine WalkThePlaza()
    {
        for (const Probe& probe : Probes) {
            Place(probe.start, probe.direction.Yaw());
            // The deadline uses real time while each move is scaled by the frame's delta, so the
            // path length does not hang on the frame rate.
            for (const double end = Clock::Real() + probe.seconds; Clock::Real() < end;
                 co_await NextFrame()) {
                // Switched off before each move, so that the motor does not steer the same
                // controller.
                player->motor->SetEnabled(false);
                // The downward 2 m/s keeps the player on slopes and steps. A frame of 0.02 s moves
                // it 0.08 m ahead and presses it 0.04 m down.
                player->characterController->Move((probe.direction * 4 + Vec3::Down * 2) *
                                                  Clock::Delta());
            }
            // Without ground the downward push alone would sink the player 6.8 m during the 3.4 s
            // of the stairs, far below this limit.
            Check(player->Position().y > -0.15f, "GROUND_SOLID");
            Check(probe.arrived(player->Position()), probe.label);
        }

        co_await Warp({0, 1.8, 6.5}, 180, 0.5);
        Check(!Physics::AnyInSphere(Camera::Main()->Position(), 0.15f,
                                    Layers::Mask(Layers::Environment)),
              "CAMERA_OUTSIDE_FACADE");
        Place({0, 0.12, -40}, 0);
        // The probes left the motor off, and the measurement is to run with a normally working
        // player.
        player->motor->SetEnabled(true);
        if (mode == "android")
            co_await Measure("android_plaza");
    }

    Routine LeaveAndReturn()
    {
        co_await Reconnect(2);
        // The reconnect brings a new player object, so it must be bound before the checks read
        // player.
        co_await AwaitOwnPlayer();
        Check(Belongings::Of(*player) == belongings, "RECONNECT_RESTORES_PROGRESS");
        Check(CountEnabled<Camera>() == 1, "RECONNECT_SINGLE_CAMERA");
        // Staying for a moment gives the host's wait for two players time to notice the return
        // before the count falls again.
        co_await Seconds(2);
        co_await Leave();
    }

    Routine CaptureViews()
    {
        HideInterface();
        for (const View& view : Views) {
            // Repeated for each view, so the player stands in the same place in every picture.
            Place({0, 0.1, -58}, 0);
            // The guard holds the framing until the end of this pass, so both the measurement and
            // the picture use it.
            const OnExit framed = Frame(view.eye, view.target);
            co_await Seconds(1);
            // Measured before the picture is taken, so that the stall of writing it stays out of
            // the figures.
            co_await Measure(view.name);
            co_await Shot(view.name,
                          {.inCaptureFolder = true, .leadSeconds = 0, .settleSeconds = 1});
        }
    }

    Routine CaptureLods()
    {
        constexpr float Ratios[] = {0.65f, 0.48f, 0.30f, 0.21f};
        // A unit vector, so multiplying it by a distance gives exactly that distance. It points
        // backwards and about 7 degrees up.
        constexpr Vec3 FromTheSouth{0, 0.11914522, -0.9928768};
        constexpr float GlideSeconds = 3;

        HideInterface();
        const Ref<DetailGroup> mosque =
            Single(Where(Objects::FindAll<DetailGroup>(), [](const DetailGroup& group) {
                return group.Name().find("KulSharif") != std::string::npos;
            }));
        const Vec3 center = mosque->Object().PointToWorld(mosque->LocalCenter());
        const Ref<Camera> camera = player->localCamera;
        const OnExit framed = Frame(camera->Position(), center);

        for (size_t i = 0; i < std::size(Ratios); ++i) {
            // Solves for the distance at which the group fills the given share of the view's
            // height. With a field of view of 58 degrees, 0.65 gives about 1.39 times its size and
            // 0.21 about 4.3 times.
            const float distance =
                mosque->Size() / (2 * std::tan(Math::Radians(camera->fieldOfView / 2)) * Ratios[i]);
            // Each glide starts where the last one ended, so the camera only moves further away
            // and passes through the detail levels in order.
            const Vec3 from = camera->Position();
            for (float t = 0; t < 1; co_await NextFrame()) {
                // Raised before it is used, so the last pass has a t of 1 or slightly more and
                // does not stop short.
                t += Clock::Delta() / GlideSeconds;
                camera->Object().SetPosition(Lerp(from, center + FromTheSouth * distance, t));
                camera->Object().LookAt(center);
            }
            co_await Shot(fmt::format("lod-{}", i), {.inCaptureFolder = true,
                                                     .leadSeconds = 0.5,
                                                     .settleSeconds = 0.5,
                                                     .line = CaptureLine::None});
            Mark(fmt::format("LOD_VIEW ratio={} distance={}", Ratios[i], distance));
        }
    }

    Routine Measure(std::string view)
    {
        const FrameMetrics cost = co_await FrameMetrics::Sample(4);
        // Memory is read after the sample has ended, so it is a final state and not an average.
        Mark(fmt::format(
            "METRICS view={} fps={:.1f} draws={} triangles={} gcMaxWholeFrame={} memoryBytes={}",
            view, cost.framesPerSecond, cost.drawCalls, cost.triangles, cost.mostAllocated,
            Memory::AllocatedBytes()));
    }

    Routine AwaitOwnPlayer()
    {
        co_await Until([] { return bool(NetworkPlayer::Local()); });
        Bind(OwnedPlayer());
    }

    void HideInterface()
    {
        // Nothing in the capture modes turns the motor or the canvases on again, so this suits
        // only runs that end with their pictures.
        player->motor->SetEnabled(false);
        for (UiCanvas& canvas : Objects::Each<UiCanvas>())
            canvas.SetEnabled(false);
    }

    Belongings belongings;
};

// Exists for its initialiser, which registers the test at start-up, before any code could ask for
// it.
const bool registered = SmokeRegistry::Add<WorldSmokeTest>({
    .flag = "-zolvan-world-smoke",
    .modeWord = ModeWord::Optional,
    .objectName = "WorldSmokeTest",
    .word = "WORLD",
    .deadline = 240,
    .deadlineFormat = "ZOLVAN_WORLD_TIMEOUT",
    .failureFormat = "ZOLVAN_WORLD_FAIL {}",
});

} // namespace

} // namespace Zolvan
