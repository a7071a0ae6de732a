#pragma once

#include "engine/net/WireReader.h"
#include "hostile/Arena.h"
#include "hostile/CharacterStore.h"
#include "hostile/Wire.h"

namespace Zolvan::Hostile {

/// One input of the fuzzer: the day, a byte of `Means` for each of two players, then moves. Any
/// bytes are a valid attack, and all of it reaches the server as packets or datagrams.
class Attack {
public:
    /// "Bytes" are a length byte and that many more.
    enum class Move : uint8_t {
        Call,      ///< Kind, bytes. Zeros follow the arguments, so that most decode.
        CallAbout, ///< Kind, rank: its argument is the object with that many nearer ones.
        GoTo,      ///< Landmark.
        GoToDoor,  ///< Of a bus or a train.
        Pose,      ///< Bytes of a pose sample.
        Wait,      ///< One frame, of 2 to this power times the usual length.
        Swap,      ///< The other player makes the moves from here on, joining if need be.
        Rejoin,    ///< Both players leave, and this one comes back as it was saved.
        Packet,    ///< Bytes.
        Stranger,  ///< Bytes, as a packet from a connection that has not authenticated.
        Dial,      ///< A new connection through the transport; with a ticket after an odd byte.
        Commands,  ///< Bytes, behind its header: 2 to this power times, counting down at that
                   ///< offset.
        Datagram,  ///< Bytes, as a whole datagram.
        Count
    };
    static constexpr int LongestWait = 11;
    static constexpr int LongestBurst = 12;

    static void Play(Arena& arena, ByteSpan input);

private:
    struct Player {
        std::string ticket;
        ConnectionPtr connection;
    };

    Attack(Arena& arena, ByteSpan input);

    void Make(Move move);
    void Call(size_t kind, ByteSpan arguments);
    void CallAbout(size_t kind, size_t rank);
    void GoTo(Vec3 place);
    void SendPose(ByteSpan sample);
    void SendAsStranger(ByteSpan packet);
    void SendCommands(ByteSpan commands);
    void CheckCharacter(const Player& player) const;

    ByteSpan NextBytes();
    /// The player whose turn it is, joined anew when the server has dropped it.
    NetworkObject& Body();
    void Send(ByteSpan packet);
    Wire& OpenWire();

    Arena& arena;
    WireReader script;
    CharacterStore store;
    std::array<Player, 2> players;
    ConnectionPtr stranger;
    std::optional<Wire> wire;
};

} // namespace Zolvan::Hostile
