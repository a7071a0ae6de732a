#pragma once

#include <boost/describe.hpp>

#include <cstdint>
#include <string>

// The small bodies and replies of the account service.
namespace Zolvan {

struct LoginBody {
    std::string login;
    std::string password;
};
BOOST_DESCRIBE_STRUCT(LoginBody, (), (login, password))

struct LoginReply {
    std::string accessToken;
};
BOOST_DESCRIBE_STRUCT(LoginReply, (), (accessToken))

/// Issued to a client, and handed back by the game server that consumes it.
struct TicketBody {
    std::string ticket;
};
BOOST_DESCRIBE_STRUCT(TicketBody, (), (ticket))

/// Whom a consumed ticket stood for. Both are GUIDs.
struct IdentityReply {
    std::string accountId;
    std::string characterId;
};
BOOST_DESCRIBE_STRUCT(IdentityReply, (), (accountId, characterId))

struct SaveReply {
    int64_t version = 0;
};
BOOST_DESCRIBE_STRUCT(SaveReply, (), (version))

} // namespace Zolvan
