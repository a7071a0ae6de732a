/*
 * Carries chat lines from an owner to the server and on to the players in range. TrySend handles
 * help and muting locally, and sends anything else to HandleSend on the server. That parses the
 * text again, applies the server's own cooldowns, relays the line and answers through
 * HandleResult. Received lines enter the history in Append. One request is pending at a time,
 * until its answer arrives or PollTimeout gives up.
 */
#include "game/session/chat/PlayerChat.h"

#include "engine/core/Text.h"
#include "engine/scene/Objects.h"
#include "game/session/chat/CityChatRules.h"
#include "game/session/player/NetworkIdentity.h"

#include <fmt/format.h>

#include <limits>

namespace Zolvan {
namespace {

constexpr float LineCooldownSeconds = 1.2f;
constexpr float CityCooldownSeconds = 5;
// Refusals that come faster than this get no answer, and the owner then waits for
// ConfirmationSeconds to run out.
constexpr double RefusalIntervalSeconds = 0.25;
constexpr double ConfirmationSeconds = 20;

constexpr const char* HelpText =
    "Рядом: 25 м · /g город · /me действие · /do сцена · /b вне роли · /s крик · /w шёпот. "
    "/mute ID и /unmute ID — до выхода.";

/// A city line waits for both cooldowns, any other line for the common one.
double SecondsToWait(bool city, double readyAt, double cityReadyAt)
{
    return std::max(0.0, (city ? std::max(readyAt, cityReadyAt) : readyAt) - Clock::Unscaled());
}

} // namespace

// True means that the line was sent or a local command applied. For a sent line, only a rise of
// AcceptedRevision tells that the server took it.
bool PlayerChat::TrySend(std::string_view input)
{
    if (!IsOwner())
        return Refuse("Нет соединения. Текст сохранён.");
    if (Busy())
        return Refuse("Ждём подтверждения сервера…");

    const std::string text = Text::Trim(input);
    if (text == "/help")
        return AcceptCommand(HelpText, "Команды чата");
    // The space is part of the match, so a bare "/mute" falls through to Parse, which does not
    // know it and refuses.
    if (text.starts_with("/mute ") || text.starts_with("/unmute "))
        return ChangeMute(text);

    const auto message = CityChatRules::Parse(text);
    if (!message)
        return Refuse("До 180 символов текста. Команды: /help");
    const bool city = message->channel == CityChatChannel::City;
    if (const double wait = SecondsToWait(city, localChatReady, localCityChatReady); wait > 0)
        return Refuse(fmt::format("Повторите через {} с. Текст сохранён.", Math::CeilToInt(wait)));

    // Numbers restart at 1 after the largest int, because 0 means that nothing is pending.
    lastRequest = lastRequest == std::numeric_limits<int>::max() ? 1 : lastRequest + 1;
    pendingRequest = lastRequest;
    sentAt = Clock::Unscaled();
    status = "Отправляем…";
    // The text goes out as typed, prefix included, because the server does its own parsing.
    SendChatServerRpc(text, pendingRequest);
    return true;
}

void PlayerChat::PollTimeout()
{
    // The line may still have been delivered, which is why the status asks for a look at the
    // history. An answer that comes after this is ignored by HandleResult.
    if (!Busy() || Clock::Unscaled() - sentAt < ConfirmationSeconds)
        return;
    pendingRequest = 0;
    status = "Нет подтверждения. Проверьте историю перед повторной отправкой.";
}

void PlayerChat::AddNotice(std::string text)
{
    // The system sender is -1, and ChangeMute refuses negative ids, so a notice cannot be muted.
    Append({.utc = Clock::UnixSeconds(),
            .sender = CityChatLine::SystemSender,
            .name = "Система",
            .body = std::move(text)});
}

bool PlayerChat::Refuse(std::string reason)
{
    status = std::move(reason);
    return false;
}

bool PlayerChat::AcceptCommand(std::string notice, std::string newStatus)
{
    AddNotice(std::move(notice));
    ++acceptedRevision;
    status = std::move(newStatus);
    return true;
}

bool PlayerChat::ChangeMute(const std::string& command)
{
    const std::vector<std::string> words = Text::Split(command, ' ');
    // A missing, extra or unreadable id becomes -1 and is refused.
    const int sender = words.size() == 2 ? Text::ParseInt(words[1]).value_or(-1) : -1;
    if (sender < 0)
        return Refuse("Укажите ID рядом с именем: /mute 12");

    if (words[0] == "/mute") {
        mutedSenders.insert(sender);
        // Muting also removes the sender's earlier lines, and unmuting does not bring them back.
        // The notice appended by AcceptCommand raises the revision, so readers learn of the
        // removal.
        std::erase_if(chatLines, [&](const CityChatLine& line) { return line.sender == sender; });
    } else {
        mutedSenders.erase(sender);
    }
    return AcceptCommand(fmt::format("Настройка чата для #{} изменена до выхода.", sender),
                         "Настройка применена");
}

void PlayerChat::HandleResult(int request, bool accepted, float waitSeconds, bool city,
                              std::string text)
{
    // An answer to a request that has timed out must not clear a newer one or change its
    // cooldowns.
    if (!Busy() || request != pendingRequest)
        return;

    pendingRequest = 0;
    status = std::move(text);
    (city ? localCityChatReady : localChatReady) = Clock::Unscaled() + waitSeconds;
    // The wait above goes to one clock only, city or common. An accepted city line must hold back
    // both: 5 seconds for the next city line and 1.2 for any other.
    if (accepted) {
        ++acceptedRevision;
        localChatReady = Clock::Unscaled() + LineCooldownSeconds;
    }
}

void PlayerChat::Append(CityChatLine line)
{
    if (mutedSenders.contains(line.sender))
        return;
    // Once full, the history stays at 100 lines, so its size no longer shows a change; the
    // revision does.
    if (chatLines.size() == HistoryLength)
        chatLines.erase(chatLines.begin());
    chatLines.push_back(std::move(line));
    ++revision;
}

void PlayerChat::HandleSend(std::string input, int request)
{
    const auto message = CityChatRules::Parse(input);
    const bool city = message && message->channel == CityChatChannel::City;
    // These are the server's own clocks, so an owner that skips its local check is still held
    // back.
    const double wait = SecondsToWait(city, nextChat, nextCityChat);
    if (!message || wait > 0) {
        const char* reason = message ? "Слишком часто. Текст сохранён."
                                     : "Сообщение не принято. До 180 символов; команды: /help";
        if (refusals.TryStart(RefusalIntervalSeconds))
            ChatResultTargetRpc(Owner(), request, false, static_cast<float>(wait), city, reason);
        return;
    }

    nextChat = Clock::Unscaled() + LineCooldownSeconds;
    if (city)
        nextCityChat = Clock::Unscaled() + CityCooldownSeconds;
    // Both cooldowns are set by now: a city line at 100 allows the next line at 101.2 and the next
    // city line at 105.
    Relay(message->channel, message->body);
    ChatResultTargetRpc(Owner(), request, true, city ? CityCooldownSeconds : LineCooldownSeconds,
                        city,
                        fmt::format("Отправлено · {}", CityChatRules::Caption(message->channel)));
}

void PlayerChat::Relay(CityChatChannel channel, std::string body)
{
    // Shared by all players' chats in the process, so ids rise across senders and not for each
    // one.
    static int64_t lastLineId = 0;

    const Ref<NetworkIdentity> identity = Get<NetworkIdentity>();
    const CityChatLine line{.id = ++lastLineId,
                            .utc = Clock::UnixSeconds(),
                            .sender = ObjectId(),
                            .channel = channel,
                            .name =
                                identity ? CityChatRules::Clean(identity->DisplayName()) : "Житель",
                            .body = std::move(body)};

    // Comparing squares avoids a root: a whisper's 4 metres give 16, and a peer 5 metres away has
    // 25 and hears nothing. Infinity squared stays infinite, so a city line reaches everyone with
    // an active owner. The sender is in the loop too, at distance 0, and gets its own line this
    // way.
    const float reachSquared = Math::Square(CityChatRules::Radius(channel));
    for (PlayerChat& peer : Objects::Each<PlayerChat>()) {
        if (peer.HasActiveOwner() && DistanceSquared(peer.Position(), Position()) <= reachSquared)
            peer.ReceiveChatTargetRpc(peer.Owner(), line);
    }
}

} // namespace Zolvan
