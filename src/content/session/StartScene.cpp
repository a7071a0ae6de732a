/*
 * Builds the scene where a connection is made: one object carries the networking components,
 * another the screen that operates them. `AddNetwork` runs first and returns the manager, which
 * `AddConnectionScreen` hands on to the interface along with the transport found beside it. The
 * screen is a canvas with a full backdrop, a menu button and a connection panel that starts
 * hidden.
 */
#include "content/session/StartScene.h"

#include "content/session/LoginBackdrop.h"
#include "content/session/SessionContent.h"
#include "engine/net/NetworkManager.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiInputField.h"
#include "engine/ui/UiText.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/connection/NetworkPlayerSpawner.h"
#include "game/session/connection/WorldSession.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "game/shared/SafeAreaPanel.h"
#include "game/shared/UiKit.h"
#include "hud/Fonts.h"
#include "hud/devtools/DevelopmentRecoveryButton.h"

namespace Zolvan {
namespace {

constexpr int MaximumPlayers = 16;
/// Over the HUD, so that nothing shows through the login panel.
constexpr int ScreenOrder = 180;

NetworkManager& AddNetwork(SceneObject& object)
{
    object.Add<UdpTransport>().maximumClients = MaximumPlayers;
    NetworkManager& network = object.Add<NetworkManager>();
    object.Add<BackendSettings>();
    object.Add<GameTicketAuthenticator>();
    object.Add<CharacterPersistence>();
    object.Add<WorldSession>();

    auto& spawner = object.Add<NetworkPlayerSpawner>();
    spawner.networkManager = network;
    // Looks the player up by name, so `RegisterSessionContent` must have registered that template
    // before this scene is built.
    spawner.playerTemplate = Resources::Require<ObjectTemplate>(PlayerTemplateName);
    return network;
}

// The object's name is kept apart from its caption, so code can find a button by a fixed name
// whatever language the caption is in.
UiButton& NamedButton(UiKit::Node parent, std::string name, std::string caption, Vec2 position,
                      Vec2 anchor = Anchor::Center)
{
    UiButton& button = UiKit::Button(parent, std::move(caption), position, {170, 58}, {}, anchor);
    button.Object().SetName(std::move(name));
    return button;
}

/// Never shown to a player: tools and smoke tests press its buttons.
void AddConnectionPanel(NetworkConnectionUI& screen, UiRect& safeArea)
{
    SceneObject& panel = UiKit::Card(safeArea, "ConnectionPanel", {0, 0}, {800, 380}).Object();
    // The panel starts inactive, but its fields and buttons are still created and linked, so the
    // screen holds complete references from the start.
    panel.SetActive(false);
    screen.connectionPanel = panel;
    screen.addressInput = UiKit::InputField(panel, "Address", {0, 130}, {720, 58}, 24, 253);
    // The four buttons are 184 apart and 170 wide, which leaves gaps of 14 and makes the row about
    // as wide as the address field. A change to the size in `NamedButton` needs new positions
    // here.
    screen.hostButton = NamedButton(panel, "HostButton", "Host", {-276, 50});
    screen.serverButton = NamedButton(panel, "ServerButton", "Server", {-92, 50});
    screen.clientButton = NamedButton(panel, "ClientButton", "Client", {92, 50});
    screen.disconnectButton = NamedButton(panel, "DisconnectButton", "Отключиться", {276, 50});
    screen.statusText = UiKit::Label(panel, "", {0, -40}, {720, 90}, 22);

    // Sits on the screen's object instead of the panel, so hiding the panel does not deactivate
    // this component. Its button does go with the panel.
    auto& recovery = screen.Object().Add<DevelopmentRecoveryButton>();
    recovery.networkManager = screen.networkManager;
    recovery.button = NamedButton(panel, "DevelopmentRecoveryButton", "Вылечить", {0, -135});
}

void AddConnectionScreen(SceneObject& root, NetworkManager& network)
{
    UiKit::Canvas(root, ScreenOrder);
    // The backdrop is a child of the canvas and not of the safe area, so it fills the screen to
    // its edges while the controls keep inside `SafeArea`.
    UiKit::Cover(root, "Backdrop").Object().Add<LoginBackdrop>();
    UiRect& safeArea = UiKit::Cover(root, "SafeArea");
    safeArea.Object().Add<SafeAreaPanel>();

    auto& screen = root.Add<NetworkConnectionUI>();
    // Must be set before `AddConnectionPanel`, which copies it into the recovery button.
    screen.networkManager = network;
    screen.transport = network.Get<UdpTransport>();
    AddConnectionPanel(screen, safeArea);
    screen.menuButton =
        NamedButton(safeArea, "NetworkMenuButton", "Аккаунт", {-105, -42}, Anchor::TopRight);
}

} // namespace

void BuildStartScene(Scene& scene)
{
    AddHudFontRefresh(SceneObject::Create("HudFontRefresh", scene));
    NetworkManager& network = AddNetwork(scene.CreateObject("NetworkManager"));
    AddConnectionScreen(scene.CreateObject("ConnectionScreen"), network);
}

} // namespace Zolvan
