/*
 * Puts a host under pressure from 200 raw peers and checks that a real guest still gets in within
 * five seconds. Gather makes each peer act once a frame, the guest connects through a
 * NetworkManager of its own, and the host's verdict on the guest's ticket comes back through a
 * listener. Further tests bound what strangers can cost the backend and how much they may send,
 * and settle who takes the last place.
 */
#include "engine/core/Guid.h"
#include "engine/net/WireFingerprint.h"
#include "engine/net/internal/Protocol.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/TicketMessages.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "support/RawPeer.h"
#include "support/game/GameTest.h"

#include <deque>

namespace Zolvan {
namespace {

/// A host with strangers at its door, all from the address of the player who wants to come in.
class Crowd : public GameTest {
protected:
    static constexpr int Size = 200;

    Crowd()
    {
        Host();
        frameSeconds = 1.0 / 30;
        // Notes the answer and hangs up; verdict stays empty if the host closes the connection
        // without one.
        guest.Client().Listen(VerdictMessage, guest, [this](const TicketResponse& response) {
            verdict = response.Passed;
            guest.Client().Stop();
        });
    }

    // Sends the wire fingerprint ahead of the ticket in one packet, the same order in which the
    // guest sends them.
    static void Present(RawPeer& peer, const std::string& text)
    {
        WireWriter packet;
        WriteMessage(packet, Message::Broadcast, {}, WireMessage.id, WireFingerprint::Ours());
        WriteMessage(packet, Message::Broadcast, {}, TicketMessage.id, text);
        peer.Say(packet.Bytes());
    }

    /// Keeps a connection up, and says the text on each new one unless it is empty.
    static void Renew(RawPeer& peer, const std::string& text)
    {
        // Read before Answer, which can complete the handshake: the text goes out on the frame
        // where the state changes, once for each connection.
        const bool wasConnected = peer.Connected();
        peer.Answer();
        if (peer.Dropped() || !peer.Connected())
            peer.Knock();
        else if (!wasConnected && !text.empty())
            Present(peer, text);
    }

    // Replaces the backend's character id, so the host's own character is not asked for twice.
    // Afterwards that id belongs to the latest ticket.
    std::string TicketOfANewCharacter()
    {
        backend.character.characterId = Guid::New().ToString();
        return std::string(GameTicketAuthenticator::WirePrefix) + backend.IssueTicket();
    }

    void Gather(std::function<void(RawPeer&)> eachFrame)
    {
        for (int i = 0; i < Size; ++i)
            strangers.emplace_back(screen->port);
        FrameLoop::On(FramePhase::Input).Subscribe(*this, [this, eachFrame] {
            std::ranges::for_each(strangers, eachFrame);
        });
        RunFor(1);
    }

    void ConnectGuest()
    {
        guest.Client().Start("127.0.0.1", screen->port);
        Await([this] { return guest.Client().Started(); }, 5);
        guest.Client().Send(WireMessage, {WireFingerprint::Ours()});
    }

    void ExpectGuestGetsIn()
    {
        // The five seconds cover connecting and the verdict together; the last wait gets what
        // connecting has left over.
        const double deadline = Clock::Real() + 5;
        ConnectGuest();
        guest.Client().Send(TicketMessage, {TicketOfANewCharacter()});
        Await([this] { return verdict.has_value(); }, deadline - Clock::Real());
        EXPECT_TRUE(*verdict);
        EXPECT_TRUE(player) << "The host plays on";
    }

    std::deque<RawPeer> strangers;
    NetworkManager& guest = SceneObject::Create("Guest").Add<NetworkManager>();
    std::optional<bool> verdict;
};

TEST_F(Crowd, SilentConnectionsKeepNobodyOut)
{
    Gather([](RawPeer& peer) { Renew(peer, ""); });
    ExpectGuestGetsIn();
}

TEST_F(Crowd, MadeUpTicketsKeepNobodyOut)
{
    Gather([](RawPeer& peer) { Renew(peer, "look1:guess"); });
    ExpectGuestGetsIn();
}

TEST_F(Crowd, HandshakesThatAreBegunAnewInEveryFrameKeepNobodyOut)
{
    Gather(&RawPeer::Knock);
    ExpectGuestGetsIn();
}

TEST_F(Crowd, MadeUpTicketsReachTheBackendAFewAtATime)
{
    // With no answers coming back, the count shows how many checks are let through at once: more
    // than 1 but under 200 / 4 = 50.
    backend.stalled = true;
    Gather([](RawPeer& peer) { Renew(peer, "look1:guess"); });
    const size_t asked = backend.Requests("consume").size();
    EXPECT_GT(asked, 1u);
    EXPECT_LT(asked, Size / 4u);
}

TEST_F(Crowd, AStrangerMaySayLittleMoreThanATicket)
{
    RawPeer stranger(screen->port);
    Await([&] { return Renew(stranger, ""), stranger.Connected(); });
    // 20 packets of 1000 bytes, sent before any ticket, must get the peer dropped within a second.
    for (int i = 0; i < 20; ++i)
        stranger.Say(std::vector<uint8_t>(1000));
    Await([&] { return stranger.Answer(), stranger.Dropped(); }, 1);
}

TEST_F(Crowd, OfTwoWhoWantTheLastPlaceTheFirstTicketWins)
{
    // The host's own connection fills one place, so the guest, connected but without a ticket, and
    // the rival compete for the other.
    network->Transport().maximumClients = 2;
    ConnectGuest();
    RawPeer rival(screen->port);
    const std::string rivalsTicket = TicketOfANewCharacter();
    Await([&] {
        Renew(rival, rivalsTicket);
        const std::vector<ConnectionPtr>& all = network->Server().Connections();
        return std::ranges::count_if(all, &NetworkConnection::IsAuthenticated) == 2;
    });

    guest.Client().Send(TicketMessage, {TicketOfANewCharacter()});
    Await([this] { return guest.Client().State() == ConnectionState::Stopped; }, 1);
    EXPECT_FALSE(verdict) << "A full server closes the connection without a word";
    // The id is the guest's, whose ticket was issued last; being turned away must leave that
    // character free.
    EXPECT_FALSE(network->Require<CharacterPersistence>().IsClaimed(backend.character.characterId));
}

} // namespace
} // namespace Zolvan
