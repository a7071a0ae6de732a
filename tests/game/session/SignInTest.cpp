#include "content/Content.h"
#include "content/session/SessionContent.h"
#include "engine/core/Application.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Files.h"
#include "engine/core/Guid.h"
#include "engine/net/WireFingerprint.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiInputField.h"
#include "game/session/backend/AccountRecords.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/connection/AccountLoginUI.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/TicketMessages.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "support/game/GameTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;
using Reply = StandInBackend::Reply;

TEST(BackendSettings, AllowsPlainHttpOnlyNearby)
{
    for (const char* url : {"https://example.org", "http://192.168.1.20:7771", "http://10.0.0.5",
                            "http://172.31.0.1", "http://127.0.0.1", "http://[::1]:1"})
        EXPECT_TRUE(BackendSettings::AllowedUrl(url)) << url;
    for (const char* url : {"", "example.org", "http://172.32.0.1", "http://localhost",
                            "ftp://10.0.0.5", "https://me:secret@example.org",
                            "http://10.0.0.5@example.org", "http://10.0.0.5.evil.org"})
        EXPECT_FALSE(BackendSettings::AllowedUrl(url)) << url;
}

TEST(BackendSettings, KnowsAGameHost)
{
    for (const char* host : {"localhost", "play.example.org", "10.0.0.5"})
        EXPECT_TRUE(BackendSettings::ValidGameHost(host)) << host;
    for (const char* host :
         {"", ".", "server", " a.b", "a..b", "0.0.0.0", "255.255.255.255", "::1"})
        EXPECT_FALSE(BackendSettings::ValidGameHost(host)) << host;
}

TEST_F(EngineTest, ADedicatedServerEndsWithoutACredential)
{
    CommandLine::Set({"-zolvan-server"});
    RegisterContent();
    Scenes::SetActive(Scenes::LoadNow(StartSceneName));
    Step();
    CommandLine::Set({});
    EXPECT_TRUE(Application::ShouldQuit());
    EXPECT_EQ(Application::ExitStatus(), EXIT_FAILURE);
    EXPECT_EQ(Logged("GAME_SERVER_CREDENTIAL"), 1);
}

class SignIn : public GameTest {
protected:
    AccountLoginUI& Login() { return *screen->Login(); }

    /// Presses the button and returns what the panel says when it is unlocked again.
    std::string Attempt()
    {
        Login().Panel().signIn->Click();
        EXPECT_TRUE(Login().Busy());
        Await([this] { return !Login().Busy() && screen->IsIdle(); });
        EXPECT_TRUE(Login().Visible());
        return Login().Message();
    }

    void AnswerWith(std::string path, Reply reply)
    {
        backend.intercept = [=](const StandInBackend::Request& request) {
            return request.path == path ? std::optional(reply) : std::nullopt;
        };
    }
};

TEST_F(SignIn, AWrongPasswordEndsOnThePanelAndTheNextTryWorks)
{
    Login().Panel().password->SetValue("not the right password");
    EXPECT_THAT(Attempt(), StartsWith("Вход не подтверждён."));

    Login().Panel().password->SetValue(StandInBackend::Password);
    Host();
    EXPECT_FALSE(Login().Visible());
    EXPECT_EQ(Login().Panel().password->Value(), "");
}

TEST_F(SignIn, AServiceThatIsDownOrSaysNothingUsefulUnlocksThePanel)
{
    const std::string unavailable = "Сервис недоступен или время ожидания истекло.";
    BackendSettings& settings = network->Require<BackendSettings>();
    settings.SetBackendUrl("http://127.0.0.1:1");
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Attempt(), unavailable);
    EXPECT_EQ(Logged("ZOLVAN_HTTP_UNANSWERED 127.0.0.1:1: "), 1);

    settings.SetBackendUrl(backend.Url());
    for (const char* path : {"/api/auth/login", "/api/auth/game-ticket"}) {
        AnswerWith(path, {200});
        EXPECT_EQ(Attempt(), unavailable) << path;
    }
    backend.intercept = {};
    Host();
}

TEST_F(SignIn, ASlashAfterTheServicesAddressDoesNoHarm)
{
    setenv("ZOLVAN_BACKEND_URL", (backend.Url() + "/").c_str(), 1);
    const BackendSettings& settings = SceneObject::Create("Settings").Add<BackendSettings>();
    EXPECT_EQ(settings.BackendUrl(), backend.Url());
    EXPECT_EQ(settings.ServerUrl(), backend.Url());
}

TEST_F(SignIn, AServerWithAnotherCredentialSaysSo)
{
    setenv("GAME_SERVER_CREDENTIAL", "of another service", 1);
    EXPECT_THROW(Host(), std::runtime_error);
    EXPECT_EQ(Logged("ZOLVAN_CREDENTIAL_REFUSED"), 1);
}

/// A server that would misread this client. The oldest do not say so, and let it in.
TEST_F(SignIn, AServerOfAnotherBuildSendsThePlayerForAnUpdate)
{
    for (const bool knowsItsWire : {false, true}) {
        NetworkManager& other = SceneObject::Create("Other").Add<NetworkManager>();
        other.Server().Listen(
            TicketMessage, other, [&](const ConnectionPtr& sender, const TicketBroadcast&) {
                if (knowsItsWire)
                    other.Server().Send(sender, WireMessage, {WireFingerprint::Ours() + 1});
                other.Server().Send(sender, VerdictMessage, {!knowsItsWire});
            });
        ASSERT_TRUE(other.Server().Start(0));
        Await([&] { return other.Server().Started(); });
        screen->port = other.Server().Port();

        EXPECT_EQ(Attempt(), "Не удалось настроить подключение. Обновите клиент.") << knowsItsWire;
    }
}

TEST_F(SignIn, TheSessionIsKeptUntilTheServiceRefusesIt)
{
    AnswerWith("/api/auth/game-ticket", {503});
    Attempt();
    AnswerWith("/api/auth/game-ticket", {401});
    Attempt();
    EXPECT_EQ(backend.Requests("/api/auth/login").size(), 1u);
    Attempt();
    EXPECT_EQ(backend.Requests("/api/auth/login").size(), 2u);
}

TEST_F(SignIn, AFullServerEndsOnThePanelAndTheNextTryWorks)
{
    auto& persistence = network->Require<CharacterPersistence>();
    std::vector<ConnectionPtr> others;
    for (size_t i = 0; i < CharacterPersistence::MaximumRecords; ++i) {
        others.push_back(std::make_shared<NetworkConnection>(1000, false));
        persistence.Reserve(others.back(), {"", Guid::New().ToString()});
    }
    EXPECT_THROW(Host(), std::runtime_error);
    EXPECT_TRUE(Login().Visible());
    EXPECT_THAT(Login().Message(), StartsWith("Сервер не подтвердил билет"));

    persistence.ReleaseReservation(others.back());
    Host();
}

TEST_F(SignIn, ACancelledAttemptNeverConnects)
{
    backend.stalled = true;
    Login().Panel().signIn->Click();
    RunFor(0.2);
    Login().Panel().cancel->Click();
    backend.stalled = false;
    RunFor(1);
    EXPECT_EQ(Login().Message(), "Подключение отменено.");
    EXPECT_TRUE(screen->IsIdle());
    EXPECT_THAT(backend.Requests("game-ticket"), IsEmpty());
}

TEST_F(SignIn, LeavingTheWorldKeepsTheSessionAndChangingAccountEndsIt)
{
    Host();
    screen->LeaveGame(false);
    Await([this] { return !screen->Leaving() && screen->IsIdle(); });
    RunFor(0.5);
    EXPECT_TRUE(Login().Visible());
    EXPECT_THAT(Login().Message(), StartsWith("Вы вышли из мира."));

    Host();
    EXPECT_EQ(backend.Requests("/api/auth/login").size(), 1u);
    Login().Panel().logout->Click();
    RunFor(1);
    EXPECT_TRUE(screen->IsIdle());
    EXPECT_EQ(Login().Message(), "Введите другой аккаунт.");
    EXPECT_EQ(backend.Requests("/api/auth/logout").size(), 1u);
    EXPECT_THAT(Attempt(), StartsWith("Вход не подтверждён."));
}

TEST_F(SignIn, ALaunchersTokenIsNotSentToAnotherBackend)
{
    const std::string path = testing::TempDir() + Guid::New().ToString();
    const Json record = Json::Object({{"zolvan.session", std::string(64, 'a')},
                                      {"zolvan.login", "tester"},
                                      {"zolvan.expires", Clock::UnixMilliseconds() + 60'000}});
    ASSERT_TRUE(Files::Replace(path, record.ToString()));
    setenv("ZOLVAN_LAUNCH_FILE", path.c_str(), 1);
    RunFor(0.2);
    EXPECT_EQ(Login().Message(), "Сессия лаунчера истекла. Войдите снова.");
    EXPECT_THAT(backend.Requests(""), IsEmpty());
    EXPECT_FALSE(Files::Exists(path));
}

/// A host, and a bare client that says what the test tells it to.
class TicketRoad : public GameTest {
protected:
    TicketRoad()
    {
        Host();
        stranger = SceneObject::Create("Stranger").Add<NetworkManager>();
        stranger->Client().Listen(VerdictMessage, *stranger, [this](const TicketResponse& verdict) {
            verdicts.push_back(verdict.Passed);
            if (verdict.Passed)
                stranger->Client().Stop();
        });
        Connect();
    }

    void Connect()
    {
        stranger->Client().Start("127.0.0.1", screen->port);
        Await([this] { return stranger->Client().Started(); });
    }

    void Say(std::string text, std::optional<uint64_t> wire = WireFingerprint::Ours())
    {
        if (wire)
            stranger->Client().Send(WireMessage, {*wire});
        stranger->Client().Send(TicketMessage, {std::move(text)});
    }

    void AwaitDropped()
    {
        Await([this] { return stranger->Client().State() == ConnectionState::Stopped; }, 3);
        EXPECT_TRUE(player) << "The host plays on";
        EXPECT_EQ(Logged("A sign-in is refused: "), int(verdicts.size()));
    }

    Ref<NetworkManager> stranger;
    std::vector<bool> verdicts;
};

TEST_F(TicketRoad, AReplayedTicketFails)
{
    RunFor(10);
    Say("look1:" + backend.Requests("consume").at(0).body["ticket"].AsString());
    AwaitDropped();
    EXPECT_THAT(verdicts, ElementsAre(false));
    RunFor(1);
    EXPECT_EQ(Logged("ZOLVAN_CREDENTIAL_REFUSED"), 0);
    EXPECT_EQ(Logged("The account service refuses"), 0) << "Neither answer is any trouble";
}

TEST_F(TicketRoad, AServiceThatIsBackWithAnotherCredentialIsNamedAsTheReason)
{
    RunFor(10);
    setenv("GAME_SERVER_CREDENTIAL", "of the service before", 1);
    Say("look1:" + backend.IssueTicket());
    AwaitDropped();
    Await([this] { return Logged("ZOLVAN_CREDENTIAL_REFUSED") == 1; });
}

TEST_F(TicketRoad, TheSameCharacterCannotJoinTwice)
{
    Say("look1:" + backend.IssueTicket());
    AwaitDropped();
    EXPECT_THAT(verdicts, ElementsAre(false));
    const std::string& id = backend.character.characterId;
    EXPECT_EQ(backend.Requests("GET /internal/characters/" + id).size(), 1u);
    EXPECT_TRUE(network->Require<CharacterPersistence>().IsClaimed(id));
    EXPECT_EQ(Logged("is in play already"), 1);
}

TEST_F(TicketRoad, AnotherProtocolFailsWithoutAskingTheBackend)
{
    backend.character.characterId = Guid::New().ToString();
    Say("look0:" + backend.IssueTicket());
    AwaitDropped();
    for (const auto wire :
         {std::optional<uint64_t>(), std::optional(WireFingerprint::Ours() + 1)}) {
        RunFor(1); // The log takes a refusal a second.
        Connect();
        Say("look1:" + backend.IssueTicket(), wire);
        AwaitDropped();
    }
    EXPECT_THAT(verdicts, ElementsAre(false, false, false));
    EXPECT_EQ(backend.Requests("consume").size(), 1u);
}

TEST_F(TicketRoad, ASecondTicketDropsTheConnectionUnanswered)
{
    Say("look1:" + backend.IssueTicket());
    Say("look1:" + backend.IssueTicket());
    AwaitDropped();
    EXPECT_THAT(verdicts, IsEmpty());
}

TEST_F(TicketRoad, SilenceFailsAfterFifteenSeconds)
{
    RunFor(GameTicketAuthenticator::AnswerSeconds - 0.5);
    EXPECT_THAT(verdicts, IsEmpty());
    AwaitDropped();
    EXPECT_THAT(verdicts, ElementsAre(false));
}

TEST_F(TicketRoad, AnInvalidCharacterFailsAndIsReleased)
{
    backend.character.characterId = Guid::New().ToString();
    backend.character.balance = -1;
    Say("look1:" + backend.IssueTicket());
    AwaitDropped();
    EXPECT_THAT(verdicts, ElementsAre(false));
    EXPECT_FALSE(network->Require<CharacterPersistence>().IsClaimed(backend.character.characterId));
    EXPECT_EQ(Logged("does not load"), 1);
}

} // namespace
} // namespace Zolvan
