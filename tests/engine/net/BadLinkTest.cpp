/*
 * Puts a relay with delay, loss and a limited uplink between the clients and the server of
 * EchoTest, and checks that the connection copes. The relay works once a frame in the input phase:
 * it collects datagrams from both sides, decides at once which are lost, and keeps the rest until
 * they are due. Tests change its public fields while it runs, which affects datagrams it has yet
 * to collect and not those underway. All times come from Clock, so a test can also leap ahead as a
 * frozen program would.
 */
#include "engine/core/Random.h"
#include "engine/net/EchoTest.h"
#include "engine/net/NetworkTransform.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "support/LoopbackSocket.h"

#include <limits>
#include <map>
#include <numeric>

namespace Zolvan {
namespace {

/// Carries datagrams between clients and a server, each way in 55 to 95 ms, unless it loses them.
/// Those from the server first wait in the queue of its uplink.
class Relay : public Tracked {
public:
    // Clients join the relay's port, and it passes their datagrams on to this one.
    explicit Relay(uint16_t serverPort) : serverPort(serverPort)
    {
        FrameLoop::On(FramePhase::Input).Subscribe(*this, [this] { Carry(); });
    }

    float loss = 0;
    /// The line loses whatever is longer, and does not say so.
    double longestPacket = std::numeric_limits<double>::infinity();
    // At infinity a datagram takes no time to send, so no queue forms.
    double uplinkBytesPerSecond = std::numeric_limits<double>::infinity();
    // Counts what the server sends, headers included, even if the queue or the line then drops it.
    double bytesFromServer = 0;

    uint16_t Port() const { return front.Port(); }
    /// As an upload does that is none of the game's.
    void FillUplink() { uplinkFreeAt = Clock::Real() + QueueSeconds; }

private:
    static constexpr double QueueSeconds = 1;
    static constexpr double HeaderBytes = 28; ///< Of IP and UDP.

    // Each client gets a back socket of its own on first contact, so the server sees a separate
    // port for each and an answer finds its way by the socket it reaches. Delays are drawn singly,
    // so a later datagram may overtake an earlier one.
    void Carry()
    {
        while (std::optional<LoopbackSocket::Received> datagram = front.Receive())
            Post(backs[datagram->port], serverPort, std::move(datagram->bytes));
        for (const auto& [clientPort, back] : backs) {
            while (std::optional<LoopbackSocket::Received> datagram = back.Receive())
                Queue(clientPort, std::move(datagram->bytes));
        }
        for (; !underway.empty() && underway.begin()->first <= Clock::Real();
             underway.erase(underway.begin()))
            underway.begin()->second();
    }

    void Queue(uint16_t clientPort, std::vector<uint8_t> bytes)
    {
        const double size = HeaderBytes + double(bytes.size());
        bytesFromServer += size;
        const double now = Clock::Real();
        // More than a second of waiting means a full queue, and the datagram is dropped without a
        // word to the sender.
        if (uplinkFreeAt > now + QueueSeconds)
            return;
        // An idle uplink starts now and a busy one when it is free. At 1000 bytes a second, 72
        // bytes with their header of 28 hold it for 0.1 s.
        uplinkFreeAt = std::max(uplinkFreeAt, now) + size / uplinkBytesPerSecond;
        Post(front, clientPort, std::move(bytes), uplinkFreeAt);
    }

    // The delivery keeps a reference to the socket, which stays valid because a map does not move
    // its elements when others are added.
    void Post(const LoopbackSocket& from, uint16_t to, std::vector<uint8_t> bytes,
              double leavesAt = Clock::Real())
    {
        if (HeaderBytes + double(bytes.size()) <= longestPacket && !dice.Chance(loss))
            underway.emplace(leavesAt + dice.Range(0.055f, 0.095f),
                             [&from, to, bytes] { from.Send(to, bytes); });
    }

    uint16_t serverPort;
    double uplinkFreeAt = 0;
    // A fixed seed makes each run draw the same series of losses and delays.
    Random dice{1};
    LoopbackSocket front;
    std::map<uint16_t, LoopbackSocket> backs; ///< One for each client's port.
    std::multimap<double, std::function<void()>> underway;
};

class BadLink : public EchoTest {
protected:
    bool ClientStopped() const { return Client().State() == ConnectionState::Stopped; }
    bool ServerIsAlone() const { return server.Connections().empty(); }

    [[nodiscard]] bool ServerIsAloneWithin(double seconds)
    {
        return RunUntil([this] { return ServerIsAlone(); }, seconds);
    }

    // The server has started by now, since the base class is constructed before this member.
    Relay relay{server.Port()};
};

TEST_F(BadLink, EveryJoinAnswerAndGoodbyeGetsThroughWhenOneDatagramInFiveIsLost)
{
    relay.loss = 0.2f;
    for (int visit = 0; visit < 60; ++visit) {
        SCOPED_TRACE(visit);
        ASSERT_TRUE(Join(relay.Port()));
        for (int question = 0; question < 20; ++question)
            ASSERT_TRUE(AnsweredWithin(5));

        // As when the program ends, the guest that is destroyed gets no frame to say more in.
        guest->Object().Destroy();
        NewGuest();
        // One second is far below the allowed silence of 60, so a goodbye must have arrived.
        ASSERT_TRUE(ServerIsAloneWithin(1));
    }
}

TEST_F(BadLink, LargePacketsGetThroughALineForShortOnes)
{
    constexpr Broadcast<std::string> Text{2};
    server.Listen(Text, host, [&](const ConnectionPtr& sender, const std::string& text) {
        server.Send(sender, Text, text);
    });
    std::string echo;
    Client().Listen(Text, *guest, [&](const std::string& text) { echo = text; });

    // With 28 bytes of headers, 1252 are left for a datagram's content, so the text has to travel
    // in pieces of a size that the client finds out without being told.
    relay.longestPacket = 1280;
    ASSERT_TRUE(Join(relay.Port()));
    const std::string large(10'000, 'x');
    Client().Send(Text, large);
    EXPECT_TRUE(RunUntil([&] { return echo == large; }, 1));
}

TEST_F(BadLink, BothSidesTellTheSameTime)
{
    ASSERT_TRUE(Join(relay.Port()));
    RunFor(60);
    // The way takes 75 ms on average, so a clock that ignored the travel time would be too far off
    // to pass.
    EXPECT_NEAR(guest->Time(), host.Time(), 0.03);
}

TEST_F(BadLink, AGoodbyeOutlastsAMomentWithoutALink)
{
    ASSERT_TRUE(Join(relay.Port()));
    relay.loss = 1;
    Client().Stop();
    Step();
    // The client counts as stopped at once, though its goodbye is lost and has to be repeated
    // later.
    EXPECT_TRUE(ClientStopped());
    RunFor(1);
    relay.loss = 0;
    EXPECT_TRUE(ServerIsAloneWithin(1));
}

TEST_F(BadLink, BothSidesGiveUpAfterExactlyTheSilenceTheyAllow)
{
    ASSERT_TRUE(Join(relay.Port()));
    RunFor(5);
    relay.loss = 1;
    // 58 seconds of silence must be borne, and 62 must not.
    RunFor(SilenceSeconds - 2);
    EXPECT_FALSE(ClientStopped() || ServerIsAlone());
    RunFor(4);
    EXPECT_TRUE(ClientStopped() && ServerIsAlone());
}

TEST_F(BadLink, AShorterSilenceLosesNothing)
{
    ASSERT_TRUE(Join(relay.Port()));
    relay.loss = 1;
    // 55 seconds of silence at 30 frames a second make about 1650 numbers, all of which must
    // arrive once and in order.
    std::vector<int> numbers(size_t((SilenceSeconds - 5) / frameSeconds));
    std::iota(numbers.begin(), numbers.end(), 0);
    for (const int number : numbers) {
        server.Send(server.Connections().at(0), Number, number);
        Step();
    }
    relay.loss = 0.2f;
    RunFor(10);
    EXPECT_EQ(echoes, numbers);
}

TEST_F(BadLink, AnUplinkThatSomethingElseHasFilledIsSoonAsQuickAsBefore)
{
    ObjectTemplate::Register("Walker", [](SceneObject& root) {
        root.Add<NetworkObject>().templateName = "Walker";
        root.Add<NetworkTransform>();
    });
    SceneObject& walker = Resources::Require<ObjectTemplate>("Walker")->Instantiate();
    server.Spawn(walker);
    ASSERT_TRUE(Join(relay.Port()));
    // As in the game, some of it is sent again when it is lost, and some never is.
    FrameLoop::On(FramePhase::Input).Subscribe(*this, [&] {
        walker.SetPosition(walker.Position() + Vec3::Forward);
        server.Send(server.Connections().at(0), Number, 0);
    });
    const auto measureTraffic = [this] {
        relay.bytesFromServer = 0;
        RunFor(5);
        return relay.bytesFromServer / 5;
    };

    const double traffic = measureTraffic();
    const int ping = Client().RoundTripMilliseconds();
    // A second of backlog shrinks by 1 - 1/1.3, or 0.23 s, each second and is gone after about 4.3
    // s, within the five allowed. Resending much more than usual would use up the spare capacity
    // and keep the queue full.
    relay.uplinkBytesPerSecond = 1.3 * traffic;
    relay.FillUplink();
    RunFor(5);
    EXPECT_NEAR(measureTraffic(), traffic, 0.05 * traffic);
    EXPECT_NEAR(Client().RoundTripMilliseconds(), ping, 100);
}

TEST_F(BadLink, OneLateAnswerDoesNotDelayTheNextResend)
{
    ASSERT_TRUE(Join(relay.Port()));
    RunFor(5);
    Client().Send(Number, 0);
    Step(2);
    // Makes the answer underway seem three seconds late. If that one sample stretched the wait
    // before a resend, the lost question below would miss its limit of one second.
    Clock::Advance(3);
    RunFor(1);

    // Only this question is lost.
    echoes.clear();
    relay.loss = 1;
    Client().Send(Number, 0);
    // Two frames let the question leave the client and be lost in the relay before the line
    // recovers.
    Step(2);
    relay.loss = 0;
    EXPECT_TRUE(RunUntil([this] { return !echoes.empty(); }, 1));
}

TEST_F(BadLink, AClientThatWakesFromALongerFreezeKnows)
{
    ASSERT_TRUE(Join(relay.Port()));
    relay.loss = 1;
    Clock::Advance(SilenceSeconds + 1);
    EXPECT_TRUE(RunUntil([this] { return ClientStopped(); }, 5));

    // The clock of a machine that sleeps stands still, so only the server can tell it.
    relay.loss = 0.2f;
    // The client now allows 600 seconds, so it does not give up by itself during the 120 that
    // follow, while the server does after 60.
    guest->Transport().timeoutSeconds = 10 * SilenceSeconds;
    ASSERT_TRUE(Join(relay.Port()));
    relay.loss = 1;
    RunFor(2 * SilenceSeconds);
    relay.loss = 0;
    EXPECT_TRUE(RunUntil([this] { return ClientStopped(); }, 5));
}

TEST_F(BadLink, AHostThatFreezesKeepsItsOwnClient)
{
    // The host joins its own server directly, without the relay, and the leap exceeds the silence
    // allowed on both sides.
    guest = host;
    ASSERT_TRUE(Join(server.Port()));
    Clock::Advance(2 * SilenceSeconds);
    RunFor(1);
    EXPECT_TRUE(Client().Started());
}

} // namespace
} // namespace Zolvan
