/*
 * Runs one of two cooperating clients against a public server; environment variables tell each
 * process which one it is. The script checks address validation and the login screen, signs in,
 * then either confirms an existing character and leaves, or creates one and plays through the
 * meeting with the other client. Both processes must run at the same time for that second path,
 * since the player count, chat and movement checks need the partner.
 */
#include "engine/core/Environment.h"
#include "engine/render/Graphics.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/connection/AccountLoginUI.h"
#include "game/session/player/NetworkIdentity.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestProfile.h"

namespace Zolvan {
namespace {

/// Two clients sign in, create their characters, meet in the chat, walk and stay a minute. A later
/// process of either account finds its character again.
class PublicServerSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        Check(Silent(), "SILENT");
        Check(BackendSettings::ValidGameHost("play.zolvan.example") &&
                  BackendSettings::ValidGameHost("203.0.113.7"),
              "DOMAIN_AND_IPV4_ALLOWED");
        Check(!BackendSettings::ValidGameHost("https://play.zolvan.example/city") &&
                  !BackendSettings::ValidGameHost("0.0.0.0"),
              "INVALID_GAME_ADDRESS_REJECTED");
        co_await LookAtLoginScreen();

        Press("LoginButton");
        co_await EnterWorld("PUBLIC_WORLD_READY", 120);
        hud->Close();
        NetworkIdentity& identity = Own<NetworkIdentity>();
        // Any label but "a" takes the second name, yet MeetInChat waits for messages ending in -a
        // and -b, so the pair must be labelled a and b.
        const std::string name = label == "a" ? "Тестовый Первый" : "Тестовый Второй";
        const auto named = [&] { return identity.Created() && identity.DisplayName() == name; };

        // A restore run must find the character right after entering: it neither creates one nor
        // waits, so it needs an earlier full run with the same label.
        if (Environment::Get("ZOLVAN_PUBLIC_RESTORE") == "1") {
            Check(named(), "PROFILE_RESTORED_AFTER_RECONNECT");
            co_return co_await Leave(2);
        }

        identity.Create(TestProfile(name));
        co_await Until(named, "PROFILE_CREATED_ON_SERVER", 30);
        co_await AwaitPlayers(2, "TWO_PUBLIC_PLAYERS", 120);
        co_await MeetInChat();
        co_await WalkApart();

        co_await Seconds(60);
        Check(network->Client().Started() && player && player->IsSpawned(),
              "SESSION_STABLE_60_SECONDS");
        co_await Leave(3);
    }

    Routine LookAtLoginScreen()
    {
        Check(ui->Login() && ui->Login()->Visible(), "ACCOUNT_LOGIN_VISIBLE");
        std::multiset<std::string> fields;
        for (const UiInputField& field : Objects::Each<UiInputField>())
            fields.insert(field.Name());
        // A multiset keeps duplicates, so a second Login field fails as surely as an unknown one.
        Check(fields == std::multiset<std::string>{"Login", "Password"},
              "ONLY_LOGIN_AND_PASSWORD_FIELDS");

        if (const std::string path = Environment::Get("ZOLVAN_LOGIN_SCREENSHOT").value_or("");
            !path.empty()) {
            Graphics::SavePicture(path);
            co_await EndOfFrame();
            co_await NextFrame();
        }
    }

    Routine MeetInChat()
    {
        const std::string run = Environment::Get("ZOLVAN_PUBLIC_RUN").value_or("");
        // Bodies must equal run plus suffix exactly, without the /g prefix: with run r7, client a
        // sends /g r7-a and both look for r7-a and r7-b. A distinct run value keeps older chat
        // lines from matching.
        const auto heard = [&](const char* suffix) {
            return std::ranges::count(player->ChatLines(), run + suffix, &CityChatLine::body) > 0;
        };
        player->SendChat("/g " + run + "-" + label);
        co_await Until([&] { return heard("-a") && heard("-b"); }, "TWO_WAY_PUBLIC_CHAT", 40);
    }

    Routine WalkApart()
    {
        const Ref<NetworkPlayer> partner = RemotePlayer();
        const Vec3 start = player->Position();
        const Vec3 partnerStart = partner->Position();
        // The two clients walk in opposite directions, so each sees its partner move away.
        co_await Push(label == "a" ? Vec3::Right : Vec3::Left, 10);
        Check(Distance(start, player->Position()) > 2, "OWNER_MOVES");
        // The reference is tested again because the partner may have left during the walk.
        Check(partner && Distance(partnerStart, partner->Position()) > 1,
              "REMOTE_MOVEMENT_REPLICATED");
    }

    const std::string label = Environment::Get("ZOLVAN_PUBLIC_LABEL").value_or("a");
};

const bool registered =
    SmokeRegistry::Add<PublicServerSmokeTest>({.flag = "-zolvan-public-server-smoke",
                                               .modeWord = ModeWord::None,
                                               .objectName = "PublicServerSmoke",
                                               .word = "PUBLIC",
                                               .timeoutFormat = "TIMEOUT {}"});

} // namespace
} // namespace Zolvan
