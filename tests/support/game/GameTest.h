#pragma once

#include "engine/net/NetworkManager.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/NetworkPlayer.h"
#include "support/EngineTest.h"
#include "support/game/StandInBackend.h"

namespace Zolvan {

/// The real game in one process, at its login panel, with the starter room as its map:
///
///     backend.character.balance = 50'000;
///     Host();
///     Own<NetworkWallet>().CreditOnServer(1);
///     EXPECT_EQ(Saved().balance, 50'001);
class GameTest : public EngineTest {
protected:
    GameTest();
    ~GameTest() override;

    /// Hosts, signs in and spawns `player` with `backend.character`. Throws when that fails.
    void Host();
    /// Stops the host, and waits until everything is saved.
    void Leave();
    /// The stored character, once nothing is waiting to be saved.
    const CharacterSnapshot& Saved();

    /// Puts `player` there and lets the camera and the interactor catch up.
    void Place(Vec3 position, float yaw = 0);
    /// Another player on the server, with no owner and no saved character.
    NetworkPlayer& SpawnBystander(Vec3 position);

    /// A component of `player`, on its root or below it.
    template <class T>
    T& Own() const
    {
        return *player->Object().GetInChildren<T>(Inactive::Include);
    }

    /// Like `RunUntil`, but throws when the time runs out.
    void Await(const std::function<bool()>& condition, double seconds = 10,
               int line = __builtin_LINE());

    StandInBackend backend;
    Ref<NetworkManager> network;
    Ref<NetworkConnectionUI> screen;
    Ref<NetworkPlayer> player;
};

} // namespace Zolvan
