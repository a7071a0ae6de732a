#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/chat/CityChatLine.h"
#include "game/shared/Cooldown.h"

#include <set>
#include <string>
#include <vector>

namespace Zolvan {

/// A player's chat. The owner keeps a history and sends one line at a time; the server checks the
/// line again and passes it to everyone in earshot. `NetworkPlayer` documents the operations.
class PlayerChat final : public NetworkComponent {
public:
    static constexpr size_t HistoryLength = 100;

    bool TrySend(std::string_view input);
    void PollTimeout();
    void AddNotice(std::string text);

    const std::vector<CityChatLine>& Lines() const { return chatLines; }
    const std::string& Status() const { return status; }
    bool Busy() const { return pendingRequest != 0; }
    int Revision() const { return revision; }
    int AcceptedRevision() const { return acceptedRevision; }

private:
    friend struct TestAccess;

    bool Refuse(std::string reason);
    bool AcceptCommand(std::string notice, std::string newStatus);
    bool ChangeMute(const std::string& command);
    void HandleResult(int request, bool accepted, float waitSeconds, bool city, std::string text);
    void Append(CityChatLine line);

    void HandleSend(std::string input, int request);
    void Relay(CityChatChannel channel, std::string body);

    ServerCall<std::string, int> SendChatServerRpc{*this, &PlayerChat::HandleSend};
    TargetCall<int, bool, float, bool, std::string> ChatResultTargetRpc{*this,
                                                                        &PlayerChat::HandleResult};
    TargetCall<CityChatLine> ReceiveChatTargetRpc{*this, &PlayerChat::Append};

    // The owner's side. Times are unscaled seconds.
    std::vector<CityChatLine> chatLines;
    std::set<int> mutedSenders;
    std::string status;
    double localChatReady = 0;
    double localCityChatReady = 0;
    double sentAt = 0;
    int lastRequest = 0;
    int pendingRequest = 0; ///< 0 for none.
    int revision = 0;
    int acceptedRevision = 0;

    // The server's side.
    double nextChat = 0;
    double nextCityChat = 0;
    Cooldown refusals;
};

} // namespace Zolvan
