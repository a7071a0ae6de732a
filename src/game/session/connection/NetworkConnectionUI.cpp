/*
 * Drives the process between idle, client, host and plain server, and keeps the login panel and
 * buttons in step with that. A client road looks up the host, fetches a ticket through the login
 * panel and then starts the client. A host first starts its server, and once that is up takes the
 * same road to the loopback address. Transport states alone do not show a sign-in under way, so
 * the flags for starting and hosting fill the gaps, and a generation number voids a road that was
 * cancelled.
 */
#include "game/session/connection/NetworkConnectionUI.h"

#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Environment.h"
#include "engine/core/Log.h"
#include "engine/net/NetworkManager.h"
#include "engine/os/IpAddress.h"
#include "engine/os/NameLookup.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiInputField.h"
#include "engine/ui/UiText.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/connection/AccountLoginUI.h"
#include "game/shared/DedicatedServer.h"

#include <system_error>

namespace Zolvan {
namespace {

constexpr const char* Loopback = "127.0.0.1";
constexpr float PeerTimeoutSeconds = 60;
constexpr double LookupSeconds = 10;
constexpr double LeaveSeconds = 5;
/// Lets the goodbye reach the server before the process ends.
constexpr double QuitDelaySeconds = 0.3;

bool IsUp(ConnectionState state)
{
    return state == ConnectionState::Starting || state == ConnectionState::Started;
}

} // namespace

bool NetworkConnectionUI::PanelVisible() const
{
    return login && login->Visible();
}

// Both transport sides are still stopped while a name is looked up or a ticket fetched, so the
// flags must be asked as well. Before OnStarted has created the login panel this is false, which
// keeps early requests out.
bool NetworkConnectionUI::IsIdle() const
{
    return login && !starting && !startClientAfterServer &&
           transport->ServerState() == ConnectionState::Stopped &&
           transport->ClientState() == ConnectionState::Stopped;
}

void NetworkConnectionUI::RequestAccountConnection(bool registration)
{
    if (!IsIdle())
        return;

    // The name localhost becomes a literal address here, so Resolve returns it without a lookup.
    const std::string& host = networkManager->Require<BackendSettings>().GameHost();
    if (BackendSettings::ValidGameHost(host))
        BeginClientRoad(host == "localhost" ? Loopback : host, registration);
    else
        Announce("Не удалось настроить подключение. Обновите клиент.");
}

void NetworkConnectionUI::CancelAccountConnection()
{
    if (!login)
        return;

    // Voids a road that is still waiting. If road 3 is asleep, this makes the number 4, and on
    // waking it sees the difference and ends without touching flags that may by then belong to a
    // newer road.
    ++connectGeneration;
    login->Cancel();
    // Cleared before the sides stop, so that the state handlers find no client left to start and
    // no host left to take down.
    startClientAfterServer = starting = hosting = false;
    StopBothSides();
    SetDetail("Отключение…");
}

void NetworkConnectionUI::LeaveGame(bool quitApplication)
{
    if (login && !leaving)
        Run(Leave(quitApplication));
}

void NetworkConnectionUI::OnStarted()
{
    if (!IsConfigured()) {
        Log::Error("NetworkConnectionUI: проверьте ссылки, порт и транспорт сетевого менеджера.");
        SetEnabled(false);
        return;
    }

    transport->timeoutSeconds = PeerTimeoutSeconds;
    networkManager->Server().StateChanged.Subscribe(*this, &NetworkConnectionUI::OnServerState);
    networkManager->Client().StateChanged.Subscribe(*this, &NetworkConnectionUI::OnClientState);
    hostButton->Clicked.Subscribe(*this, [this] { StartServer(true); });
    serverButton->Clicked.Subscribe(*this, [this] { StartServer(false); });
    clientButton->Clicked.Subscribe(*this, [this] { RequestAccountConnection(false); });
    disconnectButton->Clicked.Subscribe(*this, &NetworkConnectionUI::CancelAccountConnection);
    if (menuButton)
        menuButton->Clicked.Subscribe(*this, &NetworkConnectionUI::TogglePanel);
    hostButton->Object().SetActive(false);
    serverButton->Object().SetActive(false);

    login = Object().GetOrAdd<AccountLoginUI>();
    login->Initialize(*networkManager, *this, *addressInput);
    Refresh();

    // If both switches are given and the first start succeeds, the second call returns at once
    // because the screen is no longer idle.
    if (CommandLine::Has("-zolvan-host"))
        StartServer(true);
    if (CommandLine::Has("-zolvan-server"))
        StartServer(false);
    // It has no screen that says why, and no button to try again.
    if (IsDedicatedServer() && IsIdle()) {
        // Still being idle means no server start got going. The detail then holds the last reason
        // set by StartServer, or the initial text if no switch asked for a server.
        Log::Error("{}", detail);
        Application::Quit(EXIT_FAILURE);
    }
}

bool NetworkConnectionUI::IsConfigured() const
{
    // States are read from the transport while starts and stops go through the manager, so the two
    // must belong together.
    return networkManager && transport && addressInput && hostButton && serverButton &&
           clientButton && disconnectButton && statusText && port != 0 &&
           transport == &networkManager->Transport();
}

void NetworkConnectionUI::SetPanel(bool visible)
{
    // Raised even if the panel is already open. Refresh opens it on each call while idle, so
    // subscribers must put up with repeats.
    if (visible)
        PanelOpened.Raise();
    if (connectionPanel)
        connectionPanel->SetActive(false);
    if (login)
        login->SetVisible(visible);
    if (menuButton)
        menuButton->Object().SetActive(true);
}

void NetworkConnectionUI::Refresh()
{
    // Closing the panel while idle lasts only until the next refresh. Code that changes the flags
    // must do so before coming here, or the buttons will show the former state.
    const bool idle = IsIdle();
    if (idle)
        OpenPanel();
    hostButton->interactable = idle;
    serverButton->interactable = idle;
    clientButton->interactable = idle;
    addressInput->interactable = idle;
    disconnectButton->interactable = !idle;
    statusText->text =
        fmt::format("Server: {} | Client: {}\n{}", ToString(transport->ServerState()),
                    ToString(transport->ClientState()), detail);
}

void NetworkConnectionUI::SetDetail(std::string text)
{
    detail = std::move(text);
    Refresh();
}

void NetworkConnectionUI::Announce(std::string text)
{
    // Needs the login panel to exist. The text is shown first because the move below gives it
    // away.
    login->ShowMessage(text);
    SetDetail(std::move(text));
}

void NetworkConnectionUI::StartServer(bool asHost)
{
    if (!IsIdle())
        return;
    if (BackendSettings::ServerCredential().empty()) {
        Announce(
            "Host/Server требует внешнюю GAME_SERVER_CREDENTIAL; небезопасный режим отключён.");
        return;
    }

    if (Application::IsBatchMode())
        ApplyDedicatedLimits();
    starting = networkManager->Server().Start(port);
    // A refused start leaves both flags false. The client flag is spent when the server comes up,
    // while the hosting flag lasts until the host is taken down.
    hosting = startClientAfterServer = starting && asHost;
    if (starting)
        SetDetail(asHost ? "Запуск Host…" : "Запуск сервера…");
    else
        SetDetail("Не удалось запустить сервер. Проверьте порт и Console.");
}

void NetworkConnectionUI::ApplyDedicatedLimits()
{
    // Unset means 30, and a value of 120 becomes 60. The player limit below is left as the
    // transport has it unless the variable is set; a value of 40 becomes 16.
    const int frameRate = Environment::GetInt("ZOLVAN_SERVER_FPS").value_or(30);
    Application::SetTargetFrameRate(Math::Clamp(frameRate, 30, 60));
    if (const std::optional<int> players = Environment::GetInt("ZOLVAN_MAX_PLAYERS"))
        transport->maximumClients = Math::Clamp(*players, 1, 16);
}

void NetworkConnectionUI::BeginClientRoad(std::string address, bool registration)
{
    // Must precede SetDetail, whose refresh would otherwise find the screen idle and enable the
    // buttons again.
    starting = true;
    SetDetail("Вход через backend…");
    Run(LoginThenConnect(std::move(address), registration, ++connectGeneration));
}

Routine NetworkConnectionUI::LoginThenConnect(std::string host, bool registration, int operation)
{
    const std::optional<std::string> address = co_await Resolve(host, operation);
    if (address)
        co_await login->PrepareTicket(registration);
    // Checked after both waits and before any shared state changes. A voided road leaves the flags
    // and the text to whoever voided it.
    if (operation != connectGeneration)
        co_return;

    if (address && !login->Ticket().empty()) {
        // On success the starting flag stays set until OnClientState hears of the first change. A
        // refusal falls through to the same clean-up as a failed lookup or a missing ticket.
        if (networkManager->Client().Start(*address, port)) {
            SetDetail("Проверка билета…");
            co_return;
        }
        login->SetBusy(false);
        detail = "Не удалось запустить клиент.";
    }
    starting = false;
    // A host whose own client cannot join loses its server too.
    StopHosting();
    Refresh();
}

Task<std::optional<std::string>> NetworkConnectionUI::Resolve(std::string host, int operation)
{
    if (IpAddress::Parse(host))
        co_return host;

    Announce("Подключаемся к серверу…");
    std::optional<NameLookup> lookup;
    try {
        lookup.emplace(host);
    } catch (const std::system_error&) {
        Announce("Не удалось определить адрес сервера.");
        co_return std::nullopt;
    }

    // Polled once a frame, so the screen goes on running during the lookup, and a cancel is
    // noticed by the next frame.
    const double deadline = Clock::Real() + LookupSeconds;
    while (!lookup->Done() && Clock::Real() < deadline && operation == connectGeneration)
        co_await NextFrame();
    // Leaves before the announcement below, which would overwrite the text set by the cancel.
    if (operation != connectGeneration)
        co_return std::nullopt;

    const std::optional<std::string> address = lookup->FirstV4Address();
    if (!address)
        Announce("Сервер пока недоступен. Попробуйте войти позже.");
    co_return address;
}

Routine NetworkConnectionUI::Leave(bool quitApplication)
{
    leaving = true;
    CancelAccountConnection();
    const double deadline = Clock::Real() + LeaveSeconds;
    // Waits for the client side only, and gives up after five seconds so that a stuck stop cannot
    // hold the player. When quitting, the leaving flag stays set, so further requests are ignored
    // until the process ends.
    while (transport->ClientState() != ConnectionState::Stopped && Clock::Real() < deadline)
        co_await NextFrame();

    if (quitApplication) {
        co_await RealSeconds(QuitDelaySeconds);
        Application::Quit();
        co_return;
    }
    OpenPanel();
    login->ShowMessage("Вы вышли из мира. Можно войти снова или сменить аккаунт.");
    leaving = false;
}

void NetworkConnectionUI::StopBothSides()
{
    // A side that is already stopping is left alone. On a host the client is told to stop while
    // its server is still up.
    if (IsUp(transport->ClientState()))
        networkManager->Client().Stop();
    if (IsUp(transport->ServerState()))
        networkManager->Server().Stop();
}

void NetworkConnectionUI::StopHosting()
{
    startClientAfterServer = false;
    // The flag is cleared before stopping because each stop reports back through the state
    // handlers, which call this again. The second call then finds nothing to do.
    if (std::exchange(hosting, false))
        StopBothSides();
}

void NetworkConnectionUI::OnServerState(ConnectionState state)
{
    // From here the transport's own state keeps the screen from counting as idle.
    starting = false;
    if (state == ConnectionState::Stopped) {
        StopHosting();
        detail = "Сервер остановлен. При неожиданной остановке проверьте Console.";
    } else if (state == ConnectionState::Started && std::exchange(startClientAfterServer, false)) {
        // Spending the flag in the condition makes the client start once per host start. This call
        // sets the starting flag again.
        BeginClientRoad(Loopback, false);
    } else if (state == ConnectionState::Started) {
        detail = "Сервер ожидает клиентов.";
        ClosePanel();
    }
    Refresh();
}

void NetworkConnectionUI::OnClientState(ConnectionState state)
{
    starting = false;
    if (state == ConnectionState::Stopped) {
        detail = "Клиент отключён. При ошибке проверьте адрес, сеть и Console.";
        OpenPanel();
        // When a host's client drops, its server follows. For a plain client this only clears a
        // flag.
        StopHosting();
    } else if (state == ConnectionState::Started) {
        detail = hosting ? "Host подключён." : "Клиент подключён; ожидается спавн.";
        ClosePanel();
    }
    Refresh();
}

} // namespace Zolvan
