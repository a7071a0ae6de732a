/*
 * Two processes take turns at moving and watching. The host moves first; the client waits to see
 * that and then moves itself; the host waits for that move, for the client's departure and for its
 * return, and shuts down last. VerifyPlayers runs again after each join, so ownership is checked
 * anew for the new set of players. HasViewpoints then confirms that cameras and audio listeners go
 * away with the session.
 */
#include "engine/audio/AudioListener.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiButton.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

/// A host and a client: each controls its own player alone, sees the other move, and leaves nothing
/// behind when it disconnects.
class NetworkSmokeTest final : public SmokeTest {
    Routine Script() override { return mode == "host" ? CheckHost() : CheckClient(); }

    Routine CheckHost()
    {
        ui->hostButton->Click();
        co_await VerifyPlayers(1);
        Mark("HOST_READY");

        co_await VerifyPlayers(2);
        const Ref<NetworkPlayer> remote = RemotePlayer();
        // The client moves only after it has seen the host move, so this is still its resting
        // position.
        const Vec3 remoteStart = remote->Position();
        const Vec3 start = player->Position();
        Check(Distance(start, remoteStart) > 1, "Игроки появились в разных местах");

        // Gives the client time to note where the host stands. If the host moved at once, the
        // client could take its start position too late and miss part of the distance.
        co_await RealSeconds(0.5);
        HoldJoystick({-100, 0}, 8);
        co_await RealSeconds(0.8);
        ReleaseJoystick(8);
        Check(Distance(player->Position(), start) > 1, "Host управляет своим персонажем");
        Mark("HOST_MOVEMENT_PASSED");

        // The reference is tested first because the remote player can disappear during the wait.
        co_await Until([&] { return remote && Distance(remote->Position(), remoteStart) > 1; });
        Mark("REMOTE_MOVEMENT_RECEIVED");
        // The wait for one player pins down the departure, so the following check for two can pass
        // only on a new connection.
        co_await AwaitPlayers(1);
        Mark("REMOTE_DESPAWNED");
        co_await VerifyPlayers(2);
        Mark("REMOTE_RECONNECTED");

        co_await AwaitPlayers(1);
        co_await Disconnect();
        Check(HasViewpoints(0), "Host убрал камеру и звук после Disconnect");
    }

    Routine CheckClient()
    {
        ui->clientButton->Click();
        co_await VerifyPlayers(2);
        const Ref<NetworkPlayer> host = RemotePlayer();
        const Vec3 hostStart = host->Position();
        co_await Until([&] { return Distance(host->Position(), hostStart) > 1; });
        Mark("HOST_MOVEMENT_RECEIVED");

        co_await RealSeconds(1);
        const Vec3 start = player->Position();
        HoldJoystick({100, 0});
        co_await RealSeconds(1.2);
        ReleaseJoystick();
        Check(Distance(player->Position(), start) > 1, "Джойстик переместил локального владельца");
        // A squared length under 1e-10 means that the stick rests within 0.00001 of its centre.
        Check(Own<MobileJoystick>().Value().LengthSquared() < 1e-10f,
              "Отпускание сбросило джойстик");
        Mark("LOCAL_MOVEMENT_PASSED");
        // Stays connected for a while, so the host can see the move before this player is removed.
        co_await RealSeconds(2);

        co_await Disconnect();
        co_await Until([&] { return network->Client().State() == ConnectionState::Stopped; });
        co_await RealSeconds(1);
        Check(HasViewpoints(0), "Клиент убрал камеру и звук после Disconnect");
        Check(ui->clientButton->interactable, "Кнопка повторного подключения доступна");

        ui->clientButton->Click();
        co_await VerifyPlayers(2);
        Mark("CLIENT_RECONNECTED");
        co_await RealSeconds(2);
        co_await Disconnect();
    }

    // Waits for the player count, then compares each player's parts with its ownership. The
    // comparison works both ways: a part that is off for the owner fails just like one that is on
    // for a remote player.
    Routine VerifyPlayers(size_t count)
    {
        co_await AwaitPlayers(count);
        const auto isOwn = [](const NetworkPlayer& each) { return each.IsOwner(); };
        Check(Where(Players(), isOwn).size() == 1, "Ровно один локальный владелец");
        for (const Ref<NetworkPlayer>& each : Players()) {
            const bool own = each->IsOwner();
            Check(each->Require<PlayerInteractor>().Enabled() == own,
                  "Взаимодействие включено только у владельца");
            Check(each->Require<PlayerMotor>().Enabled() == own,
                  "Мотор включён только у владельца");
            Check(each->Require<Walker>().Enabled() == own,
                  "Контроллер включён только у владельца");
            // Single expects exactly one joystick below the player, so a remote player has to
            // carry one too, switched off.
            Check(Single(AllBelow<MobileJoystick>(each))->ActiveAndEnabled() == own,
                  "UI включён только у владельца");
            Check(each->lookArea->ActiveAndEnabled() == own, "Обзор включён только у владельца");
        }
        // Counts over the whole process and not per player: with two players, a remote camera left
        // on would give 2 and fail.
        Check(HasViewpoints(1), "Одна активная камера и один слушатель звука");
    }

    Routine Disconnect()
    {
        co_await PressDisconnect();
        // Passes one more frame, so that callers count cameras and listeners after the disconnect
        // has had a frame to take effect.
        co_await NextFrame();
    }

    static bool HasViewpoints(int count)
    {
        return CountEnabled<Camera>() == count && CountEnabled<AudioListener>() == count;
    }
};

// Initialising this constant adds the test to the registry at startup. Nothing else here refers to
// the class, so removing the constant would leave the flag without a test.
const bool registered =
    SmokeRegistry::Add<NetworkSmokeTest>({.flag = "-zolvan-smoke",
                                          .word = "SMOKE",
                                          .deadline = 90,
                                          .deadlineFormat = "ZOLVAN_SMOKE_TIMEOUT",
                                          .checkFormat = "ZOLVAN_CHECK: {}",
                                          .failureFormat = "ZOLVAN_SMOKE_FAILED: {}"});

} // namespace
} // namespace Zolvan
