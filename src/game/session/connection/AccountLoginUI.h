#pragma once

#include "engine/scene/Component.h"
#include "game/session/connection/LoginPanel.h"

#include <string>

namespace Zolvan {

class BackendSettings;
class GameTicketAuthenticator;
class NetworkConnectionUI;
class NetworkManager;
struct BackendResult;

/// Signs the player in, with a password or a launcher's session, and fetches the one-shot ticket
/// that a game server asks for. The access token is kept in memory only.
class AccountLoginUI final : public Component {
public:
    /// Builds the panel. The connection screen calls it once.
    void Initialize(NetworkManager& manager, NetworkConnectionUI& screen,
                    UiInputField& addressInput);

    bool Visible() const;
    void SetVisible(bool visible);

    /// An operation runs, and the inputs are locked.
    bool Busy() const { return busy; }
    void SetBusy(bool value);

    void ShowMessage(std::string_view message);
    const std::string& Message() const;

    /// Abandons the current attempt.
    void Cancel();

    /// Registers when asked to, signs in unless a session is held, and gives the authenticator a
    /// ticket. The panel stays locked after a success; after a failure it shows why.
    Routine PrepareTicket(bool registration);
    /// Empty unless the current attempt has one.
    const std::string& Ticket() const { return ticket; }

    const LoginPanel& Panel() const { return panel; }

private:
    void OnLate() override;
    void OnFocusChanged(bool focused) override;

    Task<bool> Register(int attempt);
    Task<bool> SignIn(int attempt);
    Routine FetchTicket(int attempt);
    Task<BackendResult> Post(const char* path, std::string body, std::string token, int attempt);
    Routine Logout();
    Routine AcceptHandOff();

    std::string Credentials() const;
    std::string TypedLoginKey() const;
    void BeginSession(std::string token);
    /// Unlocks the panel with a message.
    void EndAttempt(std::string_view message);
    void Fail(const BackendResult& result);
    void OnVerdict(bool passed);
    void OnConnectionClosed();

    Ref<NetworkManager> network;
    Ref<NetworkConnectionUI> menu;
    Ref<BackendSettings> settings;
    Ref<GameTicketAuthenticator> authenticator;
    LoginPanel panel;

    std::string accessToken;
    /// Whose token it is, and which backend issued it.
    std::string sessionLogin;
    std::string sessionBackend;
    std::string ticket;
    /// An attempt is void once this has moved past its number.
    int generation = 0;
    bool busy = false;
    std::string refusal; ///< The server's, which closes the connection next.
};

} // namespace Zolvan
