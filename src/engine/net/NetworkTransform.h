#pragma once

#include "engine/net/NetworkComponent.h"

#include <memory>

namespace Zolvan {

class PoseStream;
struct PoseSample;

/// Replicates the world position and rotation of a network object, on whose scene object it sits.
/// One peer drives; the others follow a little behind, interpolated.
class NetworkTransform final : public NetworkComponent {
public:
    /// An object without an owner is driven by the server either way.
    enum class Authority : uint8_t { Server, Owner };

    NetworkTransform();
    ~NetworkTransform() override;

    Authority authority = Authority::Server;

    /// While off, this peer neither sends nor follows, and is free to place the object itself.
    void SetSynchronizing(bool on);

    /// On the driving peer: the others jump to the pose of this frame instead of gliding there.
    void Teleport();
    /// On the driving peer: sends the pose reliably, without waiting for a tick.
    void SendNow();
    /// `Teleport` and `SendNow`: the others jump at once.
    void TeleportNow();

    /// This peer is the one that drives.
    bool Drives() const;

private:
    friend class ClientSession;
    friend class NetworkManager;
    friend class ServerSession;

    void OnNetworkStarted() override;
    /// On a following peer. False for a sample that is late, or not for this peer to take.
    bool Take(const PoseSample& sample);
    void Follow(double now);
    /// On the driving peer: hands the pose to the session when there is news.
    void Publish();
    void Send(bool resting, Channel channel);

    bool synchronizing = true;
    std::unique_ptr<PoseStream> stream;
};

} // namespace Zolvan
