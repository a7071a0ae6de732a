#pragma once

#include "game/session/chat/CityChatLine.h"

#include <optional>
#include <string>
#include <string_view>

/// What may be said, and how far it carries. The client and the server both apply these.
namespace Zolvan::CityChatRules {

inline constexpr int MaxLength = 180;
/// Longer input is refused even when cleaning would shrink it.
inline constexpr int MaxInputLength = 512;

struct Message {
    CityChatChannel channel = CityChatChannel::Nearby;
    std::string body;
};

/// Collapses white space and drops markup and invisible characters. Empty when too long.
std::string Clean(std::string_view text);

/// Splits off the channel's prefix. Empty for an unknown command or when nothing is said.
std::optional<Message> Parse(std::string_view text);

/// Metres; infinite for the city channel.
float Radius(CityChatChannel channel);
std::string_view Caption(CityChatChannel channel);

} // namespace Zolvan::CityChatRules
