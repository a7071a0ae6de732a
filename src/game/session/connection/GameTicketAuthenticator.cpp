/*
 * Admits players to a game server by ticket, and holds both ends of that exchange. The client
 * sends its wire fingerprint and then its ticket. The server keeps each applicant in a waiting map
 * with a deadline, has the backend consume the ticket, loads the character and waits for the map.
 * Complete takes the applicant out of the map and answers. Leaving the map, by answer, timeout or
 * disconnection, is also what cancels the backend calls still running for that applicant.
 */
#include "game/session/connection/GameTicketAuthenticator.h"

#include "engine/core/Clock.h"
#include "engine/core/Guid.h"
#include "engine/core/Log.h"
#include "engine/net/NetworkManager.h"
#include "engine/net/WireFingerprint.h"
#include "game/session/backend/AccountRecords.h"
#include "game/session/backend/BackendHttp.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/connection/TicketMessages.h"
#include "game/session/connection/WorldSession.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "game/session/persistence/CharacterSnapshot.h"

namespace Zolvan {
namespace {

/// Anyone can present a made-up ticket. A crowd of them must leave sockets, and time, for saves.
constexpr size_t MostTicketsAtBackend = 32;
/// Between looks at whether the backend takes this server's credential.
constexpr double CheckSeconds = 8;

} // namespace

void GameTicketAuthenticator::InitializeOnce(NetworkManager& manager)
{
    network = manager;
    settings = manager.Get<BackendSettings>();
    persistence = manager.Get<CharacterPersistence>();

    manager.Client().StateChanged.Subscribe(*this, &GameTicketAuthenticator::OnClientState);
    manager.Client().Listen(WireMessage, *this, [this](const WireBroadcast& server) {
        serverWire = server.Fingerprint;
    });
    manager.Client().Listen(VerdictMessage, *this,
                            [this](const TicketResponse& response) { OnVerdict(response.Passed); });
    manager.Server().StateChanged.Subscribe(*this, [this](ConnectionState state) {
        if (state == ConnectionState::Started)
            Run(CheckCredential());
    });
    // A fingerprint from a connection that is not waiting is ignored, so it cannot create an
    // entry.
    manager.Server().Listen(WireMessage, *this,
                            [this](const ConnectionPtr& sender, const WireBroadcast& client) {
                                if (const auto found = waiting.find(sender); found != waiting.end())
                                    found->second.wire = client.Fingerprint;
                            });
    manager.Server().Listen(TicketMessage, *this,
                            [this](const ConnectionPtr& sender, const TicketBroadcast& message) {
                                Received(sender, message.Ticket);
                            });
    // Erasing the entry cancels the applicant's calls. Its Authenticate still runs to the end, and
    // Complete then releases the reservation.
    manager.Server().RemoteStateChanged.Subscribe(
        *this, [this](const ConnectionPtr& connection, ConnectionState state) {
            if (state == ConnectionState::Stopped)
                waiting.erase(connection);
        });
}

void GameTicketAuthenticator::OnRemoteConnection(const ConnectionPtr& connection)
{
    // The time limit covers the whole sign-in, including the queue for the backend and the wait
    // for the map.
    waiting[connection].deadline = Clock::Real() + AnswerSeconds;
}

void GameTicketAuthenticator::OnFrame()
{
    const auto expired = [](const auto& entry) { return Clock::Real() >= entry.second.deadline; };
    // The search starts afresh after each applicant, because Complete removes the entry that the
    // iterator points to.
    for (auto late = std::ranges::find_if(waiting, expired); late != waiting.end();
         late = std::ranges::find_if(waiting, expired))
        Complete(late->first, false);
}

void GameTicketAuthenticator::OnClientState(ConnectionState state)
{
    if (state == ConnectionState::Started) {
        // A fingerprint left from an earlier connection would make a server that sends none look
        // compatible.
        serverWire = 0;
        // The fingerprint must go before the ticket: Received compares it as soon as the ticket
        // arrives and refuses a mismatch.
        network->Client().Send(WireMessage, {WireFingerprint::Ours()});
        network->Client().Send(TicketMessage, {std::string(WirePrefix) + clientTicket});
    }
    // A ticket serves one connection. It is dropped once sent, and also when the connection stops
    // without having started.
    if (state == ConnectionState::Started || state == ConnectionState::Stopped)
        clientTicket.clear();
}

bool GameTicketAuthenticator::UnderstandsServer() const
{
    // Before the server has told its fingerprint the stored value is 0, which does not match.
    return serverWire == WireFingerprint::Ours();
}

void GameTicketAuthenticator::OnVerdict(bool passed)
{
    // Listeners hear the result before the client stops, so the login panel has its reason ready
    // when the connection closes.
    ClientResult.Raise(passed && UnderstandsServer());
    // An old server lets everyone in, and has not told its fingerprint.
    if (!UnderstandsServer())
        network->Client().Stop();
}

Routine GameTicketAuthenticator::CheckCredential()
{
    // Restarting the cooldown here keeps a run of 401 answers in LoadCharacter from starting a
    // check each.
    nextCheck.Start(CheckSeconds);
    if (!BackendSettings::AllowedUrl(settings->ServerUrl())) {
        Log::Error("ZOLVAN_BACKEND_URL is refused, so nobody can join: it takes HTTPS, or plain "
                   "HTTP to a private address.");
        co_return;
    }
    // Nobody has this id, so a backend that takes the credential finds no such character.
    const BackendCall call{.url = settings->CharacterStateUrl(Guid().ToString()),
                           .method = "GET",
                           .server = true,
                           .expected = 404};
    BackendResult result = co_await BackendHttp::Send(call);
    // Status 0 is tried again every 8 seconds while the server runs. Any other status ends the
    // loop, and 401 is reported. The check only logs; it does not itself turn players away.
    while (result.Status == 0 && network->Server().Started()) {
        co_await RealSeconds(CheckSeconds);
        result = co_await BackendHttp::Send(call);
    }
    if (result.Status == 401)
        Log::Error("ZOLVAN_CREDENTIAL_REFUSED: the account service has another "
                   "GAME_SERVER_CREDENTIAL, so nobody can join.");
}

// An applicant may present one ticket. The exchange returns false for the first and true for a
// second, which cuts the connection, as does a ticket from someone not waiting. A missing
// credential, a wrong prefix or another fingerprint gets a refusal without a call to the backend.
void GameTicketAuthenticator::Received(const ConnectionPtr& connection, const std::string& text)
{
    const auto applicant = waiting.find(connection);
    if (applicant == waiting.end() || std::exchange(applicant->second.presentedTicket, true))
        connection->Disconnect(DisconnectMode::Immediately);
    else if (BackendSettings::ServerCredential().empty() || !text.starts_with(WirePrefix) ||
             applicant->second.wire != WireFingerprint::Ours())
        Complete(connection, false);
    else
        Run(Authenticate(connection, text.substr(WirePrefix.size())));
}

Routine GameTicketAuthenticator::Authenticate(ConnectionPtr connection, std::string ticket)
{
    bool passed = co_await LoadCharacter(connection, ticket);
    if (const Ref<WorldSession> world = Get<WorldSession>(); passed && world) {
        // Set before the wait, so that a timeout during it logs the map as the cause.
        NextObstacle(connection, "the map is not ready");
        co_await world->WaitForMap();
        passed = world->Ready();
    }
    // If the applicant has timed out or left meanwhile, this call sends nothing and only releases
    // the reservation.
    Complete(connection, passed);
}

// Applicants queue in order of arrival, and the first 32 may call the backend. The 33rd looks
// again each frame until one ahead of it is erased.
Task<BackendResult> GameTicketAuthenticator::Consume(ConnectionPtr connection, BackendCall call)
{
    line.push_back(connection);
    const auto hasTurn = [&] {
        const std::span front(line.data(), std::min(line.size(), MostTicketsAtBackend));
        return std::ranges::count(front, connection) > 0;
    };
    // An applicant who has timed out or left stops waiting for a turn.
    while (!hasTurn() && !call.cancelled())
        co_await NextFrame();

    BackendResult result;
    result.Cancelled = call.cancelled();
    if (!result.Cancelled)
        result = co_await BackendHttp::Send(call);
    // Reached with or without a call, because an entry left behind would hold one of the 32 places
    // for good.
    std::erase(line, connection);
    co_return result;
}

Task<bool> GameTicketAuthenticator::LoadCharacter(ConnectionPtr connection, std::string ticket)
{
    // The same call is reused below for the character's state, so both requests end once the
    // applicant is no longer waiting.
    BackendCall call{.url = settings->ServerUrl() + "/internal/game-tickets/consume",
                     .body = RecordJson::Write(TicketBody{ticket}),
                     .server = true,
                     .expected = 401,
                     .cancelled = [this, connection] { return !waiting.contains(connection); }};
    NextObstacle(connection, "the service did not accept the ticket");
    const BackendResult consumed = co_await Consume(connection, call);
    const std::optional<IdentityReply> identity = consumed.Reply<IdentityReply>();
    // The service may have been started again, with another credential.
    if (consumed.Status == 401 && nextCheck.Ready())
        Run(CheckCredential());
    // The ids must be valid before the character's is put into a URL and reserved.
    if (!identity || !Guid::IsValid(identity->accountId) || !Guid::IsValid(identity->characterId))
        co_return false;
    NextObstacle(connection, fmt::format("character {} is in play already, or too many are",
                                         identity->characterId));
    if (persistence->IsClaimed(identity->characterId))
        co_return false;

    NextObstacle(connection, fmt::format("character {} does not load", identity->characterId));
    // Nothing suspends between the claim check and this reservation, so no other sign-in can run
    // in between. Complete releases it if a later step fails.
    persistence->Reserve(connection, *identity);
    call.url = settings->CharacterStateUrl(identity->characterId);
    call.method = "GET";
    // The GET must not carry the ticket's body. This fetch goes straight to the backend, so the
    // limit of 32 covers only the consuming of tickets.
    call.body.reset();
    const BackendResult fetched = co_await BackendHttp::Send(call);
    const std::optional<CharacterSnapshot> snapshot = fetched.Reply<CharacterSnapshot>();
    co_return snapshot && persistence->Load(connection, *snapshot);
}

// Records what the next step could fail on before it is tried. Whatever ends the sign-in then,
// Complete logs the latest entry.
void GameTicketAuthenticator::NextObstacle(const ConnectionPtr& connection, std::string obstacle)
{
    if (const auto applicant = waiting.find(connection); applicant != waiting.end())
        applicant->second.obstacle = std::move(obstacle);
}

void GameTicketAuthenticator::Complete(ConnectionPtr connection, bool passed)
{
    // Extracting the entry makes the answer happen once: if the deadline and Authenticate both get
    // here, the second finds nothing.
    const auto applicant = waiting.extract(connection);
    const bool answerable = applicant && connection->IsActive();
    // Only an applicant who passed and is still connected keeps the reservation.
    if (!answerable || !passed)
        persistence->ReleaseReservation(connection);
    if (!answerable)
        return;
    // A crowd of refusals writes at most one warning a second.
    if (!passed && refusalLog.TryStart(1))
        Log::Warning("A sign-in is refused: {}.", applicant.mapped().obstacle);
    // The fingerprint must reach the client before the verdict, because OnVerdict there treats a
    // pass without a matching fingerprint as a failure.
    network->Server().Send(connection, WireMessage, {WireFingerprint::Ours()});
    network->Server().Send(connection, VerdictMessage, {passed});
    OnAuthenticationResult.Raise(connection, passed);
}

} // namespace Zolvan
