#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/net/WireCodec.h"
#include "engine/net/internal/PoseSample.h"

namespace Zolvan {

/// A packet is a run of messages, each this byte and then its body as a block. Object ids and the
/// numbers of values and calls are unsigned varints.
enum class Message : uint8_t {
    // Either way.
    Broadcast, ///< Broadcast id, record.
    Call,      ///< Object, call, arguments.
    Pose,      ///< Object, `PoseSample`.
    // To the server.
    SceneLoaded, ///< Name.
    Ping,        ///< The client's real time.
    // To a client.
    Welcome,   ///< Connection id, shared time. It follows a passed authentication.
    LoadScene, ///< Name.
    Spawn,     ///< Object, owner, template name or "" and scene key, pose; value number and block,
               ///< repeated.
    Values,    ///< Object, value number and block, repeated.
    Owner,     ///< Object, owner.
    Despawn,   ///< Object.
    Pong,      ///< The ping's time, shared time.
    Motion,    ///< A `MotionBatch`.
};

inline void WriteMessage(WireWriter& packet, Message kind, ByteSpan body)
{
    packet.Byte(static_cast<uint8_t>(kind));
    packet.Block(body);
}

/// Writes a message whose body is the given fields followed by bytes that are already encoded.
template <class... Fields>
void WriteMessage(WireWriter& packet, Message kind, ByteSpan tail, const Fields&... fields)
{
    static WireWriter body;
    body.Clear();
    (WireCodec::Write(body, fields), ...);
    body.Raw(tail);
    WriteMessage(packet, kind, body.Bytes());
}

/// Calls `handle(kind, bodyReader)` for each whole message until it returns false.
template <class Handler>
void ReadMessages(ByteSpan packet, NetworkManager& network, Handler handle)
{
    WireReader reader(packet);
    while (reader.Remaining() > 0) {
        const auto kind = static_cast<Message>(reader.Byte());
        WireReader body(reader.Block(), &network);
        if (reader.Failed() || !handle(kind, body))
            return;
    }
}

inline uint32_t WireId(int objectId)
{
    return static_cast<uint32_t>(objectId);
}

inline void WritePose(WireWriter& packet, int objectId, const PoseSample& sample)
{
    static WireWriter encoded;
    encoded.Clear();
    sample.Write(encoded);
    WriteMessage(packet, Message::Pose, encoded.Bytes(), WireId(objectId));
}

inline int ReadObjectId(WireReader& reader)
{
    const uint64_t id = reader.Unsigned();
    return reader.Failed() || id > NoObjectId ? NoObjectId : static_cast<int>(id);
}

/// What is waiting to go to one peer.
struct Outbox {
    WireWriter reliable;
    WireWriter unreliable;

    WireWriter& On(Channel channel) { return channel == Channel::Reliable ? reliable : unreliable; }
};

} // namespace Zolvan
