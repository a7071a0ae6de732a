#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include "game/world/streaming/WorldChunkManifest.h"

#include <memory>
#include <optional>

namespace Zolvan {

class ChunkScenePump;
class LoadingCurtain;
class NetworkPlayer;

/// Decides where the map streams and when the local player may move. It sits beside `WorldMap`.
class WorldChunkStreamer final : public Component {
public:
    std::shared_ptr<const WorldChunkManifest> manifest;

    /// Of the loaded map; empty on a map that does not stream.
    static Ref<WorldChunkStreamer> Active();
    /// The active streamer's owner, if there are both.
    static Ref<NetworkPlayer> ActiveOwner();

    /// The local player; empty on a dedicated server and before the spawn.
    const Ref<NetworkPlayer>& Owner() const { return owner; }
    const Ref<ChunkScenePump>& Pump() const { return pump; }
    bool ServerRole() const { return serverRole; }
    /// The owner's surroundings are loaded and no teleport is pending, so the owner may move.
    bool Ready() const { return ready; }
    bool TeleportPending() const { return teleportPending; }
    /// On a server: everything it keeps loaded is in.
    bool ServerReady() const;

    /// The teleport's destination, else the owner or the owner's vehicle, else the first spawn.
    Vec3 Goal() const;
    /// Where the viewer is: `Goal`, unless a debug flight has taken the camera elsewhere.
    Vec3 ViewGoal() const;

    void BindOwner(NetworkPlayer& player);
    void ForgetOwner(const NetworkPlayer& player);

    /// Holds the owner behind the curtain until the point is loaded, then places them there, or
    /// somewhere safe if that fails. Refused without an owner, offline, or in any transport.
    bool TransferOwnerTo(Vec3 point);
    bool DevelopmentTeleportTo(Vec3 point) { return TransferOwnerTo(point); }
    /// To the safe point of the manifest's chunk.
    bool DevelopmentTeleport(int index);

    /// For the pump, after each evaluation.
    void RefreshSafety();

    /// Where a player would stand or swim at the point; none without ground or room.
    static std::optional<Vec3> TryStand(Vec3 point);

    std::string Diagnostics() const;

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void OnClientState(ConnectionState state);
    void OnServerState(ConnectionState state);
    void Detach();
    void Resume();

    Vec3 FirstSpawn() const;
    void SetReady(bool value);
    /// There, or a step beside whoever stands there.
    void MoveOwner(Vec3 point);
    void ReturnToSafety(std::string_view reason);

    Ref<NetworkPlayer> owner;
    Ref<ChunkScenePump> pump;
    /// Empty in batch mode.
    Ref<LoadingCurtain> curtain;
    bool serverRole = false;
    bool ready = false;
    bool teleportPending = false;
    bool disconnected = false;
    /// The present trouble has had its fallback.
    bool failedFallback = false;
    Vec3 destination;
    Vec3 arrival;
    Vec3 lastSafe;
    std::string_view notice;
    /// Unscaled seconds.
    Cooldown nextUI;
    Cooldown arriving;
};

} // namespace Zolvan
