#pragma once

#include <boost/describe.hpp>

#include <cstdint>
#include <string>

namespace Zolvan {

enum class CityChatChannel : uint8_t { Nearby, City, Action, Scene, Ooc, Shout, Whisper };

/// One line of chat.
struct CityChatLine {
    static constexpr int32_t SystemSender = -1;

    int64_t id = 0;     ///< Counted by the server from 1; 0 for a local system line.
    int64_t utc = 0;    ///< Unix seconds.
    int32_t sender = 0; ///< The object id of the sender's player.
    CityChatChannel channel = CityChatChannel::Nearby;
    std::string name;
    std::string body;
};
BOOST_DESCRIBE_STRUCT(CityChatLine, (), (id, utc, sender, channel, name, body))

} // namespace Zolvan
