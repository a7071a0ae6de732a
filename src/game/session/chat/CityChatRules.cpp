/*
 * Turns typed chat text into a channel and a tidy body, and tells how far each channel carries.
 * One table holds prefix, radius and caption, so a new channel is a new row. Parse finds the row
 * by its prefix and passes the rest through Clean; Radius and Caption look the row up by channel.
 * No state is kept between calls.
 */
#include "game/session/chat/CityChatRules.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <array>
#include <limits>

namespace Zolvan::CityChatRules {
namespace {

struct ChannelRow {
    CityChatChannel channel;
    std::string_view prefix;
    float radius;
    std::string_view caption;
};

// Nearby must stay first, since Row falls back to the front. Its empty prefix matches no command,
// because Parse looks one up only after a slash.
constexpr std::array<ChannelRow, 7> Channels{{
    {CityChatChannel::Nearby, "", 25, "РЯДОМ"},
    {CityChatChannel::City, "/g", std::numeric_limits<float>::infinity(), "ГОРОД"},
    {CityChatChannel::Action, "/me", 25, "ДЕЙСТВИЕ"},
    {CityChatChannel::Scene, "/do", 25, "СЦЕНА"},
    {CityChatChannel::Ooc, "/b", 25, "ВНЕ РОЛИ"},
    {CityChatChannel::Shout, "/s", 60, "КРИК"},
    {CityChatChannel::Whisper, "/w", 4, "ШЁПОТ"},
}};

const ChannelRow& Row(CityChatChannel channel)
{
    const auto row = std::ranges::find(Channels, channel, &ChannelRow::channel);
    return row == Channels.end() ? Channels.front() : *row;
}

bool IsDropped(char32_t character)
{
    constexpr char32_t LastOfBasicPlane = 0xFFFF;
    return Text::IsControl(character) || Text::IsFormat(character) ||
           character > LastOfBasicPlane || character == U'<' || character == U'>';
}

} // namespace

// Length is checked before decoding the loop's input, so an oversized text costs no further work.
// A space is kept only after a kept non-space character: "  a   b " becomes "a b " and the final
// trim makes it "a b".
std::string Clean(std::string_view text)
{
    if (Text::Length(text) > MaxInputLength)
        return {};

    std::u32string kept;
    for (const char32_t character : Text::Decode(text)) {
        if (Text::IsWhiteSpace(character)) {
            if (!kept.empty() && kept.back() != U' ')
                kept.push_back(U' ');
        } else if (!IsDropped(character)) {
            kept.push_back(character);
        }
    }
    return kept.size() > MaxLength ? std::string() : Text::Trim(Text::Encode(kept));
}

std::optional<Message> Parse(std::string_view text)
{
    if (Text::Length(text) > MaxInputLength)
        return std::nullopt;

    const std::u32string characters = Text::Decode(text);
    auto rest = std::ranges::find_if_not(characters, Text::IsWhiteSpace);
    Message message;
    if (rest != characters.end() && *rest == U'/') {
        // The command ends at white space, so "/ME waves" gives "/me" and " waves", while
        // "/mewaves" is unknown and refused.
        const auto commandEnd = std::find_if(rest, characters.end(), Text::IsWhiteSpace);
        const std::string command = Text::Lower(Text::Encode({rest, commandEnd}));
        const auto row = std::ranges::find(Channels, command, &ChannelRow::prefix);
        if (row == Channels.end())
            return std::nullopt;
        message.channel = row->channel;
        rest = commandEnd;
    }

    // Clean drops the space left after the command. A bare "/g" therefore ends with an empty body
    // and no message.
    message.body = Clean(Text::Encode({rest, characters.end()}));
    if (message.body.empty())
        return std::nullopt;
    return message;
}

float Radius(CityChatChannel channel)
{
    return Row(channel).radius;
}

std::string_view Caption(CityChatChannel channel)
{
    return Row(channel).caption;
}

} // namespace Zolvan::CityChatRules
