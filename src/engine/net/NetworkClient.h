#pragma once

#include "engine/core/Event.h"
#include "engine/net/Broadcast.h"
#include "engine/net/SpawnedObjects.h"

#include <memory>
#include <string>

namespace Zolvan {

class ClientSession;

/// The client side of a `NetworkManager`. Its state changes are raised from the frame's network
/// step, never from inside `Start` or `Stop`.
class NetworkClient {
public:
    explicit NetworkClient(NetworkManager& network);
    ~NetworkClient();

    Event<ConnectionState> StateChanged;
    /// About once a second while connected, in milliseconds. It includes the wait for a frame.
    Event<int> RoundTripTimeUpdated;

    /// `address` is a dotted IPv4 address. False when it is not, or the client is not stopped.
    bool Start(const std::string& address, uint16_t port);
    void Stop();
    ConnectionState State() const { return state; }
    bool Started() const { return state == ConnectionState::Started; }
    bool IsAuthenticated() const { return ConnectionId() != NoConnectionId; }
    /// The server's number for this client; `NoConnectionId` until it is authenticated.
    int ConnectionId() const;
    int RoundTripMilliseconds() const;

    const SpawnedObjects& Objects() const { return objects; }

    /// `handler` takes `(const T& message)`.
    template <class T, class Handler>
    void Listen(Broadcast<T> kind, Component& subscriber, Handler handler)
    {
        broadcasts.Set(kind.id, kind.senders, subscriber,
                       [handler](WireReader& reader, const ConnectionPtr&) {
                           const T message = WireCodec::Read<T>(reader);
                           if (!reader.Failed())
                               handler(message);
                       });
    }

    template <class T>
    void Send(Broadcast<T> kind, const T& message)
    {
        WireWriter writer;
        WireCodec::Write(writer, message);
        SendBroadcast(kind.id, writer.Bytes());
    }

private:
    friend class ClientSession;
    friend class NetworkManager;

    void SendBroadcast(uint8_t id, ByteSpan message);
    void Poll();
    void Announce(ConnectionState next);
    void EndSession();

    NetworkManager& network;
    ConnectionState state = ConnectionState::Stopped;
    ConnectionState announced = ConnectionState::Stopped;
    SpawnedObjects objects;
    BroadcastHandlers broadcasts;
    /// Everything that lasts from one start to its stop.
    std::unique_ptr<ClientSession> session;
};

} // namespace Zolvan
