#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/shared/RequestPace.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Zolvan {

class ObjectTemplate;

/// A player's apartment. It is no place in the city: each player holds a room slot far below it,
/// where every peer builds its own copy of the interior.
class NetworkHousing final : public NetworkComponent {
public:
    static constexpr int64_t Price = 500'000;
    static constexpr int TopTier = 3;
    static constexpr Vec3 Entrance{-51.5, 0.12, -420};

    std::shared_ptr<ObjectTemplate> interiorPrefab;
    /// For tiers 2 and 3.
    std::vector<std::shared_ptr<ObjectTemplate>> upgradedInteriors;

    /// On the server, after a purchase.
    Event<> Changed;

    /// To buy or upgrade it, and to enter or leave.
    RequestPace purchaseRequests{0.7};
    RequestPace doorRequests{0.7};

    /// Kopeks for the step up from the owned tier; 0 at the top.
    static int64_t PurchasePrice(int ownedTier);
    static std::string_view HomeTitle(int tier);
    static constexpr Vec3 Origin(int slot) { return {0, -100 - 12 * slot, -320}; }

    /// 0 to `TopTier`; 0 on peers that may not see it.
    int OwnedHome() const { return owned.Value(); }
    bool Inside() const { return inside.Value(); }
    std::string Notice() const;
    Vec3 RoomOrigin() const { return Origin(slot.Value()); }
    const Ref<SceneObject>& Interior() const { return room; }
    bool AtEntrance() const;

    void RequestPurchase();
    /// Refused when the tier is no longer the one that the player saw.
    void RequestUpgrade(int seenTier);
    void RequestEnter();
    void RequestExit();

    void InitializePersistent(int tier) { initialHome = tier; }

private:
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnClientStarted() override;
    void OnServerStopped() override;
    void OnNetworkStopped() override;
    void OnFrame() override;
    void OnDestroyed() override;

    bool FreeAtEntrance() const;
    void HandlePurchase(int32_t expectedTier);
    void HandleEnter();
    void HandleExit();
    void Transfer(bool entering, int32_t roomSlot);
    void RefreshRoom();
    void EnsureRoom(int roomSlot);
    void RemoveRoom();
    void ReleaseSlot();

    Replicated<int32_t> owned{*this, &NetworkHousing::RefreshRoom, Readers::Owner};
    Replicated<int32_t> slot{*this, &NetworkHousing::RefreshRoom}; ///< From 1; 0 for none.
    Replicated<bool> inside{*this};
    Replicated<std::string> notice{*this, Readers::Owner};
    ServerCall<int32_t> PurchaseRpc{*this, &NetworkHousing::HandlePurchase};
    ServerCall<> EnterRpc{*this, &NetworkHousing::HandleEnter};
    ServerCall<> ExitRpc{*this, &NetworkHousing::HandleExit};
    TargetCall<bool, int32_t> TransferTargetRpc{*this, &NetworkHousing::Transfer};

    Ref<SceneObject> room;
    int roomTier = -1;
    int initialHome = 0;
    int reservedSlot = 0;
    bool reachedInterior = false;
};

} // namespace Zolvan
