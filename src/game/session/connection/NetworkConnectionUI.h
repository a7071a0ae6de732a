#pragma once

#include "engine/core/Event.h"
#include "engine/net/NetworkTypes.h"
#include "engine/scene/Component.h"

#include <string>

namespace Zolvan {

class AccountLoginUI;
class NetworkManager;
class UdpTransport;
class UiButton;
class UiInputField;
class UiText;

/// The connection screen: starts this process as a client, a host or a dedicated server, and
/// brings the login panel back whenever it stops being one.
class NetworkConnectionUI final : public Component {
public:
    Ref<NetworkManager> networkManager;
    Ref<UdpTransport> transport;
    /// The controls of `connectionPanel`, which players never see but tools still press.
    Ref<UiInputField> addressInput;
    Ref<UiButton> hostButton;
    Ref<UiButton> serverButton;
    Ref<UiButton> clientButton;
    Ref<UiButton> disconnectButton;
    Ref<UiText> statusText;
    uint16_t port = 7770;
    Ref<SceneObject> connectionPanel; ///< Optional.
    Ref<UiButton> menuButton;         ///< Optional; toggles the login panel.

    /// Raised each time the login panel is shown, so that other panels can close.
    Event<> PanelOpened;

    void OpenPanel() { SetPanel(true); }
    void ClosePanel() { SetPanel(false); }
    void TogglePanel() { SetPanel(!PanelVisible()); }
    bool PanelVisible() const;
    const Ref<UiButton>& MenuButton() const { return menuButton; }
    /// Empty until the screen has started.
    const Ref<AccountLoginUI>& Login() const { return login; }

    /// Signs in and joins the game host. Ignored unless idle.
    void RequestAccountConnection(bool registration);
    /// Abandons a sign-in, and stops the client and the server.
    void CancelAccountConnection();

    void LeaveGame(bool quitApplication);
    bool Leaving() const { return leaving; }

    /// Nothing runs and nothing is starting.
    bool IsIdle() const;

private:
    void OnStarted() override;

    bool IsConfigured() const;
    void SetPanel(bool visible);
    void Refresh();
    void SetDetail(std::string text);
    /// Puts a message on the login panel too.
    void Announce(std::string text);

    void StartServer(bool asHost);
    void ApplyDedicatedLimits();
    void BeginClientRoad(std::string address, bool registration);
    Routine LoginThenConnect(std::string host, bool registration, int operation);
    Task<std::optional<std::string>> Resolve(std::string host, int operation);
    Routine Leave(bool quitApplication);
    void StopBothSides();
    /// A host's two sides stand and fall together.
    void StopHosting();
    void OnServerState(ConnectionState state);
    void OnClientState(ConnectionState state);

    Ref<AccountLoginUI> login;
    std::string detail = "Готово к подключению.";
    /// A client road is void once this has moved past its number.
    int connectGeneration = 0;
    bool leaving = false;
    bool starting = false;
    bool hosting = false;
    bool startClientAfterServer = false;
};

} // namespace Zolvan
