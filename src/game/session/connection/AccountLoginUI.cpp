/*
 * Runs the login panel and gets from the account backend the ticket that admits the player to a
 * game server. PrepareTicket registers if asked, signs in if no matching session is held, then
 * fetches a ticket and gives it to the authenticator. The panel stays locked until the
 * authenticator's verdict, a failure, a cancellation or the closing of the connection. Each
 * attempt takes a number from a shared counter, and moving the counter cancels the requests made
 * under older numbers. A launcher's session enters at AcceptHandOff and skips the password.
 */
#include "game/session/connection/AccountLoginUI.h"

#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "engine/core/Environment.h"
#include "engine/core/Text.h"
#include "engine/net/NetworkManager.h"
#include "engine/os/LaunchHandOff.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiInputField.h"
#include "engine/ui/UiText.h"
#include "game/characters/input/DevelopmentTouchProbe.h"
#include "game/session/backend/AccountRecords.h"
#include "game/session/backend/BackendHttp.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/shared/SafeAreaPanel.h"

namespace Zolvan {
namespace {

constexpr const char* NoFields = "{}";
constexpr int ShortestToken = 32;
constexpr int LongestToken = 1024;

// The expiry is in Unix milliseconds and must still lie ahead. The length bounds on token and
// login apply before either is used.
bool IsUsable(const LaunchHandOff& handOff)
{
    const int tokenLength = Text::Length(handOff.session);
    return tokenLength >= ShortestToken && tokenLength <= LongestToken &&
           !Text::IsBlank(handOff.login) &&
           Text::Length(handOff.login) <= LoginPanel::LongestLogin &&
           handOff.expiresAt > Clock::UnixMilliseconds();
}

} // namespace

void AccountLoginUI::Initialize(NetworkManager& manager, NetworkConnectionUI& screen,
                                UiInputField& addressInput)
{
    network = manager;
    menu = screen;
    settings = manager.Get<BackendSettings>();
    authenticator = manager.Get<GameTicketAuthenticator>();
    addressInput.SetValue(settings->GameHost());
    // The field is given the game host but stays hidden, so the player does not edit it here.
    addressInput.Object().SetActive(false);

    panel = LoginPanel::Build(
        screen.Object().GetInChildren<SafeAreaPanel>(Inactive::Include)->Object());
    if (Application::IsDevelopmentBuild()) {
        panel.login->SetValue(Environment::Get("ZOLVAN_TEST_LOGIN").value_or(""));
        panel.password->SetValue(Environment::Get("ZOLVAN_TEST_PASSWORD").value_or(""));
    }
    DevelopmentTouchProbe::Install(*panel.root);

    panel.signIn->Clicked.Subscribe(*this, [this] { menu->RequestAccountConnection(false); });
    // Submitting the password clicks the button, so both ways in share one path.
    panel.password->Submitted.Subscribe(*this, [this](const auto&) { panel.signIn->Click(); });
    panel.cancel->Clicked.Subscribe(*this, [this] { menu->CancelAccountConnection(); });
    panel.logout->Clicked.Subscribe(*this, [this] { Run(Logout()); });
    manager.Client().StateChanged.Subscribe(*this, [this](ConnectionState state) {
        if (state == ConnectionState::Stopped)
            OnConnectionClosed();
    });
    authenticator->ClientResult.Subscribe(*this, &AccountLoginUI::OnVerdict);
    // Looks for a launcher's session at the start; OnFocusChanged looks again whenever the
    // application regains focus.
    Run(AcceptHandOff());
}

bool AccountLoginUI::Visible() const
{
    // The root is null until Initialize has built the panel.
    return panel.root && panel.root->ActiveSelf();
}

void AccountLoginUI::SetVisible(bool visible)
{
    panel.root->SetActive(visible);
}

void AccountLoginUI::SetBusy(bool value)
{
    busy = value;
    panel.SetLocked(busy);
}

void AccountLoginUI::ShowMessage(std::string_view message)
{
    panel.status->text = message;
}

const std::string& AccountLoginUI::Message() const
{
    return panel.status->text;
}

void AccountLoginUI::Cancel()
{
    // Running requests see the new number and come back as cancelled, and Fail then stays silent,
    // so the message set here remains.
    ++generation;
    authenticator->SetClientTicket({});
    EndAttempt("Подключение отменено.");
}

Routine AccountLoginUI::PrepareTicket(bool registration)
{
    if (busy)
        co_return;

    // Each step gets this number, and Post compares it with the counter for as long as a request
    // runs.
    const int attempt = ++generation;
    SetBusy(true);
    ticket.clear();
    if (!BackendSettings::AllowedUrl(settings->BackendUrl())) {
        EndAttempt("Адрес сервиса не настроен. Для Release требуется HTTPS backend.");
        co_return;
    }

    // A held token serves only the login and backend it was issued for. If the player types
    // another name, the token is dropped and a new sign-in follows.
    if (sessionLogin != TypedLoginKey() || sessionBackend != settings->BackendUrl())
        accessToken.clear();
    if (registration && !co_await Register(attempt))
        co_return;
    if (accessToken.empty() && !co_await SignIn(attempt))
        co_return;
    // On success nothing unlocks the panel here; OnVerdict or OnConnectionClosed does.
    co_await FetchTicket(attempt);
}

void AccountLoginUI::OnLate()
{
    if (Visible())
        panel.Fit();
}

void AccountLoginUI::OnFocusChanged(bool focused)
{
    // Focus can change before Initialize has run, when there is no panel to show a message on.
    if (focused && panel.root)
        Run(AcceptHandOff());
}

Task<bool> AccountLoginUI::Register(int attempt)
{
    ShowMessage("Регистрация…");
    const BackendResult result = co_await Post("/api/auth/register", Credentials(), {}, attempt);
    // Registration gives no session. Clearing the old token makes PrepareTicket go on to sign in
    // with the new account.
    if (result.Success())
        accessToken.clear();
    else
        Fail(result);
    co_return result.Success();
}

Task<bool> AccountLoginUI::SignIn(int attempt)
{
    ShowMessage("Вход…");
    const BackendResult result = co_await Post("/api/auth/login", Credentials(), {}, attempt);
    // A failed request and an unreadable reply both end as an empty token here, and so take the
    // same path.
    const LoginReply reply = result.Reply<LoginReply>().value_or(LoginReply{});
    if (reply.accessToken.empty()) {
        Fail(result);
        co_return false;
    }
    BeginSession(reply.accessToken);
    co_return true;
}

Routine AccountLoginUI::FetchTicket(int attempt)
{
    ShowMessage("Получение игрового билета…");
    const BackendResult result =
        co_await Post("/api/auth/game-ticket", NoFields, accessToken, attempt);
    const TicketBody reply = result.Reply<TicketBody>().value_or(TicketBody{});
    if (reply.ticket.empty()) {
        // A 401 means that the session is no longer accepted, so the next attempt signs in again.
        // After other failures the token stays, and a retry needs no password.
        if (result.Status == 401)
            accessToken.clear();
        Fail(result);
        co_return;
    }
    ticket = reply.ticket;
    // The authenticator sends its copy when the connection starts, so it must be set before then.
    authenticator->SetClientTicket(ticket);
    ShowMessage("Проверка игрового билета сервером…");
}

Task<BackendResult> AccountLoginUI::Post(const char* path, std::string body, std::string token,
                                         int attempt)
{
    // The closure holds the attempt's number by value, so a later attempt cannot revive this
    // request.
    return BackendHttp::Send({.url = settings->BackendUrl() + path,
                              .body = std::move(body),
                              .token = std::move(token),
                              .cancelled = [this, attempt] { return generation != attempt; }});
}

Routine AccountLoginUI::Logout()
{
    if (busy)
        co_return;

    menu->CancelAccountConnection();
    // The exchange empties the held token before the request is sent, so the player is signed out
    // locally whatever the backend answers. The call has no cancellation check, so a change of
    // attempt does not stop it.
    const BackendCall logout{.url = settings->BackendUrl() + "/api/auth/logout",
                             .body = NoFields,
                             .token = std::exchange(accessToken, {})};
    sessionLogin.clear();
    panel.login->SetValue({});
    panel.password->SetValue({});
    SetBusy(true);
    if (!logout.token.empty())
        co_await BackendHttp::Send(logout);
    EndAttempt("Введите другой аккаунт.");
}

Routine AccountLoginUI::AcceptHandOff()
{
    co_await NextFrame();
    const LaunchHandOff handOff = LaunchHandOff::Take();
    if (handOff.outcome == LaunchHandOff::Outcome::Unreadable)
        ShowMessage("Не удалось принять вход из лаунчера. Войдите вручную.");
    // A session is taken up only when idle and disconnected, so it cannot replace the account of a
    // running attempt or game.
    if (handOff.outcome != LaunchHandOff::Outcome::Received || busy ||
        network->Client().State() != ConnectionState::Stopped)
        co_return;

    // The launcher's token must never be sent to a backend other than the one that issued it.
    if (!IsUsable(handOff) || settings->BackendUrl() != BackendSettings::DefaultBackendUrl()) {
        ShowMessage("Сессия лаунчера истекла. Войдите снова.");
        co_return;
    }
    // The login must be in the field before BeginSession, which reads it there to record whose
    // token this is.
    panel.login->SetValue(handOff.login);
    BeginSession(handOff.session);
    menu->RequestAccountConnection(false);
}

std::string AccountLoginUI::Credentials() const
{
    // Only the login is trimmed; spaces in a password are sent as typed.
    return RecordJson::Write(LoginBody{Text::Trim(panel.login->Value()), panel.password->Value()});
}

std::string AccountLoginUI::TypedLoginKey() const
{
    // Case and outer spaces do not make another account: " anna" and "Anna" both give "ANNA".
    return Text::Upper(Text::Trim(panel.login->Value()));
}

void AccountLoginUI::BeginSession(std::string token)
{
    // Token, login and backend change together, because PrepareTicket trusts the token only if the
    // other two match. The password is no longer needed and leaves the field.
    accessToken = std::move(token);
    sessionLogin = TypedLoginKey();
    sessionBackend = settings->BackendUrl();
    panel.password->SetValue({});
}

void AccountLoginUI::EndAttempt(std::string_view message)
{
    ticket.clear();
    SetBusy(false);
    ShowMessage(message);
}

void AccountLoginUI::Fail(const BackendResult& result)
{
    // Whoever cancelled has had the last word already.
    if (!result.Cancelled)
        EndAttempt(result.Message());
}

void AccountLoginUI::OnVerdict(bool passed)
{
    if (!passed) {
        // Kept as well as shown, because the closing connection would otherwise replace the reason
        // with a general message.
        refusal =
            authenticator->UnderstandsServer()
                ? "Сервер не подтвердил билет или не смог загрузить персонажа. Повторите вход."
                : "Не удалось настроить подключение. Обновите клиент.";
        return EndAttempt(refusal);
    }
    ticket.clear();
    SetBusy(false);
    SetVisible(false);
}

void AccountLoginUI::OnConnectionClosed()
{
    // Requests still running belong to the lost connection's attempt and are voided.
    ++generation;
    SetVisible(true);
    // Taking the reason out makes it serve one closing only; a later one shows the general
    // message.
    const std::string reason = std::exchange(refusal, {});
    EndAttempt(reason.empty() ? "Соединение закрыто. Можно войти повторно." : reason);
}

} // namespace Zolvan
