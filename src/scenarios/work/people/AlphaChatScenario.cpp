/*
 * Runs a scripted conversation between a host and a client, where each side's next step is
 * released by a line heard from the other. Lines such as "muted-ready" and "far-ready" are
 * therefore signals as well as messages, and moving one can leave the other side waiting until its
 * time runs out. The client first talks nearby, with muting, then from far off, then works through
 * the chat panel's drafts, and finally floods the server while the host counts what gets through.
 */
#include "engine/core/Text.h"
#include "game/session/chat/PlayerChat.h"
#include "game/session/player/NetworkIdentity.h"
#include "scenarios/harness/TestAccess.h"
#include "scenarios/work/WorkScenarios.h"

namespace Zolvan {
namespace {

/// A little longer than a city line's cooldown.
constexpr double CooldownSeconds = 5.3;
constexpr Vec3 FarAway{6, 0.2, -145};
// Counted in characters: the test line repeats a Cyrillic letter, which takes two bytes in UTF-8,
// so a byte count would be twice as large.
constexpr int LongestLine = 180;

/// Two players talk through every kind of line. Each goes on when it has heard the other's.
class AlphaChatScenario final : public WorkSmokeTest {
    Routine Scenario() override
    {
        if (Hosts()) {
            co_await Answer();
        } else {
            // Set on the client only, and before any step that uses Input, Draft or Submit, which
            // all search below it.
            panel = hud->Object().Find("CityChat");
            co_await TalkNearby();
            co_await TalkFromAfar();
            co_await ChatDeliveryChecks();
            co_await Spam();
        }
        co_await Leave(2);
    }

    // The host

    Routine Answer()
    {
        Announce("ALPHA_HOST_READY");
        co_await AwaitPlayers(2, "CHAT_SECOND_PLAYER", 120);
        co_await UntilHeard("ready", "CITY_CLIENT_MESSAGE");
        const Ref<NetworkPlayer> remote = RemotePlayer();
        const CityChatLine first = OnlyLine("ready");
        // The client never states who it is in the text, so id and name are compared with the
        // server's own view of the remote player.
        Check(first.sender == remote->ObjectId() &&
                  first.name == remote->Require<NetworkIdentity>().DisplayName(),
              "SERVER_ATTRIBUTES_SENDER");

        co_await Send("near-test");
        // The host may send "muted-test" only after this signal. Sent earlier, it could reach the
        // client before the mute and be shown rightly.
        co_await UntilHeard("muted-ready", "CLIENT_MUTED_SENDER");
        co_await Send("muted-test");
        co_await UntilHeard("unmuted-ready", "CLIENT_UNMUTED_SENDER");
        co_await Send("/me машет рукой");

        co_await UntilHeard("far-ready", "CLIENT_MOVED_AWAY");
        Check(Distance(player->Position(), remote->Position()) > 65, "DISTANT_RECIPIENT");
        // The line without a prefix goes first and the city line follows 1.5 s later. When the
        // client hears the second, the first has had time to arrive, so its absence there means
        // that distance held it back.
        co_await Send("local-far-hidden");
        co_await Seconds(1.5);
        co_await Send("/g city-far-visible");

        co_await UntilHeard("spam-once", "SPAM_FIRST_DELIVERED", 100);
        // Starts at the first delivery and leaves time for the other four lines of the burst to
        // show up. A count taken at once would be 1 even without a limit.
        co_await Seconds(2);
        Check(TimesHeard("spam-once") == 1, "SERVER_RATE_LIMIT");
        co_await AwaitPlayers(1, "CHAT_CLIENT_LEFT", 50);
    }

    // The client

    Routine TalkNearby()
    {
        const Ref<NetworkPlayer> other = RemotePlayer();
        co_await Travel(other->Position() + Vec3{2, 0, 2});
        co_await Send("/g ready");
        co_await UntilHeard("near-test", "NEARBY_DELIVERED");

        co_await Send(fmt::format("/mute {}", other->ObjectId()));
        co_await Seconds(5.2);
        co_await Send("/g muted-ready");
        // Gives the host time to hear the signal and answer it. Without the pause, a count of zero
        // would only show that nothing had been sent yet.
        co_await Seconds(3);
        Check(TimesHeard("muted-test") == 0, "MUTED_MESSAGE_HIDDEN");

        co_await Send(fmt::format("/unmute {}", other->ObjectId()));
        co_await Seconds(2.3);
        co_await Send("/g unmuted-ready");
        co_await UntilHeard("машет рукой", "RP_ACTION_DELIVERED");
        // The body is looked up without "/me", since the command selects the channel and is not
        // part of the text.
        Check(OnlyLine("машет рукой").channel == CityChatChannel::Action, "RP_CHANNEL_PRESERVED");

        hud->OpenChat();
        co_await Seconds(0.5);
        co_await CheckPanel("CHAT_TEXT_FITS ", "alpha-chat");
        hud->CloseChat();
        Check(!player->ModalOpen(), "CHAT_CLOSE_RESTORES_CONTROLS");
    }

    Routine TalkFromAfar()
    {
        co_await Travel(FarAway);
        co_await Seconds(CooldownSeconds);
        co_await Send("/g far-ready");
        co_await UntilHeard("city-far-visible", "GLOBAL_DELIVERY_ACROSS_CITY");
        Check(TimesHeard("local-far-hidden") == 0, "LOCAL_CHAT_DISTANCE_ENFORCED");
    }

    Routine ChatDeliveryChecks()
    {
        co_await Seconds(CooldownSeconds);
        hud->OpenChat();
        co_await NextFrame();
        // Switches the panel from nearby to city, so that the longest line, typed without a
        // prefix, is expected on the City channel.
        ButtonCaptioned(panel, "Канал: рядом").Click();

        co_await SendLongestLine();
        co_await KeepRefusedDrafts();
        co_await Seconds(CooldownSeconds);
        co_await KeepEditedDraft();
        hud->CloseChat();
    }

    Routine SendLongestLine()
    {
        const std::string body = Text::Encode(std::u32string(LongestLine, U'я'));
        // Read before submitting, so that an answer is recognised by a higher number however soon
        // it comes.
        const int revision = player->ChatAcceptedRevision();
        Submit(body);
        // Nothing is awaited between the click and this check, so the draft is seen before the
        // answer can clear it.
        Check(Draft() == body, "DRAFT_RETAINED_UNTIL_ACK");
        co_await Until([&] { return AcceptedSince(revision) && Draft().empty(); },
                       "ACK_CLEARS_ACCEPTED_DRAFT");
        Check(OnlyLine(body).channel == CityChatChannel::City, "FULL_180_CITY_MESSAGE_ONCE");
    }

    Routine KeepRefusedDrafts()
    {
        // Relies on following SendLongestLine without a pause: the cooldown of that line is what
        // refuses this one.
        Submit("Сохранить при ограничении");
        co_await NextFrame();
        Check(Draft() == "Сохранить при ограничении" && StatusSays("Повторите"),
              "COOLDOWN_PRESERVES_DRAFT");
        Submit("/unknown текст");
        co_await NextFrame();
        Check(Draft() == "/unknown текст" && StatusSays("/help"),
              "INVALID_COMMAND_PRESERVES_DRAFT");

        // Leaves the refusal to the server.
        TestAccess::LocalCityChatReady(*player) = 0;
        TestAccess::LocalChatReady(*player) = 0;
        Submit("server-reject-draft");
        // Waits for both the end of the pending state and the server's message, as the status may
        // still hold the earlier refusal's text.
        co_await Until([this] { return !player->ChatBusy() && StatusSays("Слишком часто"); },
                       "SERVER_REJECTS_AND_ACKNOWLEDGES_FLOOD");
        co_await NextFrame();
        Check(Draft() == "server-reject-draft" && TimesHeard(Draft()) == 0,
              "SERVER_REJECTION_PRESERVES_DRAFT");
    }

    Routine KeepEditedDraft()
    {
        constexpr const char* NextLine = "Следующее сообщение";
        const int revision = player->ChatAcceptedRevision();
        Submit("accepted-before-edit");
        // Replaces the text while the first line is still unanswered. The acknowledgement belongs
        // to the old text and must not empty a field that now holds something else.
        Input().SetValue(NextLine);
        co_await Until([&] { return AcceptedSince(revision); }, "EDITED_DRAFT_ACK");
        co_await NextFrame();
        Check(Draft() == NextLine, "NEW_DRAFT_SURVIVES_PREVIOUS_ACK");

        co_await CheckPanel("UPDATED_CHAT_TEXT_FITS ", "chat-delivery");
        hud->CloseChat();
        hud->OpenChat();
        Check(Draft() == NextLine, "CLOSE_REOPEN_PRESERVES_DRAFT");
    }

    Routine Spam()
    {
        co_await Seconds(CooldownSeconds);
        // Uses SendChat rather than Send, whose retries would wait out the limit and space the
        // lines apart. All five leave in one frame, and the host expects to hear just one.
        for (int line = 0; line < 5; ++line)
            player->SendChat("/g spam-once");
        co_await Seconds(3);
    }

    Routine CheckPanel(std::string labelPrefix, std::string picture)
    {
        CheckTexts(
            panel, [](const UiText& text) { return TextFits(text, 0.5f); },
            [&](const UiText& text) { return labelPrefix + text.Name(); });
        co_await Picture(picture, 0, 0.6);
    }

    /// The client's cooldown runs from the server's answer, so a late answer may hold a line back.
    Wait Send(std::string input)
    {
        // Tries again until the chat accepts the line. The input is captured by value because the
        // returned wait outlives this call's parameter.
        return Until([this, input] { return player->TrySendChat(input); });
    }

    void Submit(std::string_view text)
    {
        Input().SetValue(text);
        ButtonCaptioned(panel, "→").Click();
    }

    // Takes its strings by value, so they live in the coroutine's frame while the condition refers
    // to them.
    Routine UntilHeard(std::string body, std::string label, double seconds = AnswerSeconds)
    {
        co_await Until([&] { return TimesHeard(body) > 0; }, label, seconds);
    }

    // Compares whole bodies, so "muted-ready" does not count as "ready".
    int TimesHeard(const std::string& body) const
    {
        return int(std::ranges::count(player->ChatLines(), body, &CityChatLine::body));
    }

    CityChatLine OnlyLine(const std::string& body) const
    {
        // A duplicate fails here just as a missing line does, so the callers also prove single
        // delivery.
        CheckQuietly(TimesHeard(body) == 1, "HEARD_ONCE " + body);
        return *std::ranges::find(player->ChatLines(), body, &CityChatLine::body);
    }

    bool AcceptedSince(int revision) const
    {
        // A higher revision alone is not enough: the chat must also have stopped being busy before
        // the next line is submitted.
        return player->ChatAcceptedRevision() > revision && !player->ChatBusy();
    }

    bool StatusSays(std::string_view part) const
    {
        return Text::Contains(player->ChatStatus(), part);
    }

    // Looked up again on each call, so no reference to the field is kept while the panel closes
    // and reopens.
    UiInputField& Input() const { return *Single(AllBelow<UiInputField>(panel)); }
    const std::string& Draft() const { return Input().Value(); }

    Ref<SceneObject> panel;
};

} // namespace

WorkSmokeTest& WorkScenarios::AddAlphaChat(SceneObject& object)
{
    return object.Add<AlphaChatScenario>();
}

} // namespace Zolvan
