#pragma once

#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {

/// What the courier and the inventory tests share: a host and a client in the starter room.
class BagSmokeTest : public SmokeTest {
protected:
    static constexpr int Medkit = 1;

    /// Presses the button and waits for that many players. Only the owner may show a `View`.
    template <class View>
    Routine Join(Ref<UiButton> button, size_t players, std::string ownerOnlyLabel)
    {
        button->Click();
        co_await AwaitPlayers(players);
        inventory = Own<NetworkInventory>();
        health = Own<NetworkHealth>();
        interactor = player->interactor;
        for (const Ref<NetworkPlayer>& each : Players()) {
            const bool shown = Single(AllBelow<View>(each))->Object().ActiveInHierarchy();
            Check(shown == each->IsOwner(), ownerOnlyLabel);
        }
    }

    /// A second player on the server, with no owner.
    NetworkPlayer& SpawnTemporaryPlayer(Vec3 position);
    const std::string& Caption() const;
    /// Skips the client's own tests, as a cheating client would.
    void RawUse(int slot);
    /// Sends that, and waits those seconds and for the server's refusal. For a host.
    Routine RefusedUse(int slot, double seconds);

    Ref<NetworkInventory> inventory;
    Ref<NetworkHealth> health;
    Ref<PlayerInteractor> interactor;
};

} // namespace Zolvan
