#pragma once

#include "engine/net/NetworkAuthenticator.h"
#include "game/shared/Cooldown.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Zolvan {

class BackendSettings;
class CharacterPersistence;
struct BackendCall;
struct BackendResult;

/// Admits a connection once its ticket has been consumed at the backend, its character has been
/// reserved and loaded, and the map is ready.
class GameTicketAuthenticator final : public NetworkAuthenticator {
public:
    /// Goes before the ticket on the wire.
    static constexpr std::string_view WirePrefix = "look1:";
    /// From connecting to the verdict, however far the checks have come.
    static constexpr double AnswerSeconds = 15;

    /// On a client: the server's verdict, or false where the two would misread each other.
    Event<bool> ClientResult;
    /// At the verdict: whether both sides' builds write the same on the wire.
    bool UnderstandsServer() const;

    /// Sent, once, when the client's connection next starts.
    void SetClientTicket(std::string ticket) { clientTicket = std::move(ticket); }

    void InitializeOnce(NetworkManager& manager) override;
    void OnRemoteConnection(const ConnectionPtr& connection) override;

private:
    struct Applicant {
        double deadline = 0; ///< Real seconds.
        uint64_t wire = 0;   ///< Its fingerprint; an old client tells none.
        bool presentedTicket = false;
        std::string obstacle = "no ticket from a client of this build came";
    };

    void OnFrame() override;

    void OnClientState(ConnectionState state);
    void OnVerdict(bool passed);
    /// Says so when the backend does not take this server's credential.
    Routine CheckCredential();
    void Received(const ConnectionPtr& connection, const std::string& text);
    Routine Authenticate(ConnectionPtr connection, std::string ticket);
    Task<BackendResult> Consume(ConnectionPtr connection, BackendCall call);
    Task<bool> LoadCharacter(ConnectionPtr connection, std::string ticket);
    /// What the log will say if the connection gets no further.
    void NextObstacle(const ConnectionPtr& connection, std::string obstacle);
    /// Answers at most once. A connection that has not passed gives up its character.
    void Complete(ConnectionPtr connection, bool passed);

    Ref<NetworkManager> network;
    Ref<BackendSettings> settings;
    Ref<CharacterPersistence> persistence;
    Cooldown nextCheck;
    std::string clientTicket;
    uint64_t serverWire = 0;
    /// Anyone can cause refusals, so not each is logged.
    Cooldown refusalLog;
    /// Connections not yet answered. The checks of one that has left here stop at their next step.
    std::map<ConnectionPtr, Applicant> waiting;
    /// Those whose tickets are at the backend, then those whose turn is still to come.
    std::vector<ConnectionPtr> line;
};

} // namespace Zolvan
