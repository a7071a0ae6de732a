/*
 * Lets a hand-driven peer send packets that no ordinary client would, and checks two things: that
 * the server drops it once it costs too much, and that the real client is still answered quickly.
 * The peer goes through the same admission as anyone, then writes raw commands with numbers and
 * sizes of its own choosing. Between commands the tests step frames, because the server reads and
 * judges during a frame.
 */
#include "engine/net/EchoTest.h"
#include "engine/net/internal/Protocol.h"
#include "support/RawPeer.h"

namespace Zolvan {
namespace {

using Commands = RawPeer::Commands;

constexpr uint32_t LargeCount = 700;
constexpr uint32_t LargeBytes = LargeCount * Commands::FragmentBytes;

/// A real client stands by while a peer that has been admitted misbehaves.
class HostilePeer : public EchoTest {
protected:
    void SetUp() override { ASSERT_TRUE(Join(server.Port())); }

    ConnectionPtr Connect()
    {
        // Replaces the peer of an earlier round. Admission takes an exchange, so a frame has to
        // pass after the knock and another after the answer.
        vandal.emplace(server.Port());
        vandal->Knock();
        Step();
        vandal->Answer();
        Step();
        // The real client and the newcomer, which is the last in the list. An earlier peer must
        // therefore be gone before this is called again.
        EXPECT_EQ(server.Connections().size(), 2u);
        return server.Connections().back();
    }

    /// Sends that many datagrams of that many commands each, numbered downwards to 1.
    void Send(int datagrams, int each, const std::function<void(Commands&, uint16_t)>& write)
    {
        // Counting down makes each packet arrive ahead of those before it: 100 datagrams of 32 run
        // from 3200 to 1. The product has to fit 16 bits.
        for (auto number = uint16_t(datagrams * each); number > 0; Step()) {
            Commands commands;
            for (int i = 0; i < each; ++i)
                write(commands, number--);
            vandal->Send(commands.bytes.Bytes());
        }
    }

    std::optional<RawPeer> vandal;
};

TEST_F(HostilePeer, WhoeverHasTooMuchHeldBackIsDropped)
{
    using Write = std::function<void(Commands&, uint16_t number, uint8_t channel)>;
    const std::tuple<const char*, int, int, Write> hoards[] = {
        {"unreliable packets behind a missing one", 100, 32,
         [](auto& out, auto number, auto channel) { out.Unreliable(channel, 1, number); }},
        {"the same, packed tighter than any client does", 10, 500,
         [](auto& out, auto number, auto channel) { out.Unreliable(channel, 1, number); }},
        {"reliable packets behind a missing one", 100, 32,
         [](auto& out, auto number, auto channel) { out.Reliable(channel, number + 1); }},
        {"large packets that are never finished", 10, 1,
         [](auto& out, auto number, auto channel) {
             // Ten packets, numbered 1000 to 10000, each announce 700 pieces and deliver one.
             out.Fragment(channel, {true, uint16_t(number * 1000), LargeCount, LargeBytes});
         }},
        {"a tiny packet in a million pieces", 1, 1,
         [](auto& out, auto, auto channel) {
             out.Fragment(channel, {true, 1, 1 << 20, 1, 1});
         }},
        {"a large packet that one byte finishes, the rest being the server's memory", 1, 1,
         [](auto& out, auto, auto channel) {
             // A single piece completes the packet, yet the announced size is that of 700 full
             // ones.
             out.Fragment(channel, {true, 1, 1, LargeBytes, 1});
         }},
    };
    for (const auto& [what, datagrams, each, write] : hoards) {
        for (const uint8_t channel : {0, 1}) {
            SCOPED_TRACE(fmt::format("{}, on channel {}", what, channel));
            const ConnectionPtr connection = Connect();
            Send(datagrams, each,
                 [&](Commands& out, uint16_t number) { write(out, number, channel); });
            EXPECT_TRUE(AnsweredWithin(0.5));
            EXPECT_FALSE(connection->IsActive());
            // Clears the list of connections for the next Connect, which expects to find two.
            connection->Disconnect();
            Step();
        }
    }
}

TEST_F(HostilePeer, WhoeverLetsTooMuchPileUpUnacknowledgedIsDropped)
{
    const ConnectionPtr connection = Connect();
    for (int tick = 0; tick < 100; ++tick) {
        // Up to 10 MB in all for a peer that acknowledges none of it.
        server.Send(connection, Broadcast<std::string>{2}, std::string(100'000, 'x'));
        Step();
    }
    EXPECT_FALSE(connection->IsActive());
}

TEST_F(HostilePeer, WhoeverTalksButAcknowledgesNothingIsDroppedLikeTheSilent)
{
    const ConnectionPtr connection = Connect();
    // The peer is heard from in every frame, so the time limit has to go by acknowledgements and
    // not by mere traffic.
    FrameLoop::On(FramePhase::Input).Subscribe(*this, [this] { vandal->Say({}); });
    RunFor(SilenceSeconds - 2);
    EXPECT_TRUE(connection->IsActive());
    RunFor(4);
    EXPECT_FALSE(connection->IsActive());
    EXPECT_TRUE(AnsweredWithin(0.5));
}

TEST_F(HostilePeer, LargePacketsThatWereGivenUpNoLongerCount)
{
    const ConnectionPtr connection = Connect();
    // Twenty large packets with odd numbers are begun, and the even number after each gives it up.
    // Ten unfinished ones are enough for a drop in the test of hoards, so this peer stays
    // connected only if those given up are no longer counted.
    for (uint16_t number = 1; number < 40; number += 2) {
        Commands commands;
        commands.Fragment(1, {false, number, LargeCount, LargeBytes}).Unreliable(1, 0, number + 1);
        vandal->Send(commands.bytes.Bytes());
        Step();
    }

    bool heard = false;
    server.Listen(Number, host, [&](const ConnectionPtr&, int) { heard = true; });
    WireWriter packet;
    WriteMessage(packet, Message::Broadcast, {}, Number.id, 0);
    vandal->Say(packet.Bytes());
    Step();
    // A message that gets through proves that the peer was not dropped.
    EXPECT_TRUE(heard);
}

TEST_F(HostilePeer, NoiseDoesNotKeepABystanderWaiting)
{
    uint16_t number = 0;
    const std::tuple<const char*, int, std::function<void()>> noises[] = {
        {"empty datagrams", 30, [&] { vandal->SendBare({}); }},
        {"oversized datagrams", 10, [&] { vandal->SendBare(std::vector<uint8_t>(5000)); }},
        {"empty packets", 200,
         [&] {
             Commands commands;
             // At 200 datagrams a frame this makes 6400 packets, so the 16-bit number wraps round
             // to 0 after some ten frames.
             for (int i = 0; i < 32; ++i)
                 commands.Unreliable(1, 0, ++number);
             vandal->Send(commands.bytes.Bytes());
         }},
    };
    Connect();
    for (const auto& [what, perFrame, send] : noises) {
        // Owns the subscription for one round, so that it ends before the next noise starts and
        // they do not add up.
        const Tracked noisy;
        FrameLoop::On(FramePhase::Input).Subscribe(noisy, [&] {
            for (int i = 0; i < perFrame; ++i)
                send();
        });
        for (int question = 0; question < 3; ++question)
            EXPECT_TRUE(AnsweredWithin(0.5)) << what;
    }
}

} // namespace
} // namespace Zolvan
