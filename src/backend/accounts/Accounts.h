#pragma once

#include "backend/UnixClock.h"
#include "backend/accounts/LoginThrottle.h"

#include <atomic>
#include <string>

namespace Zolvan::Backend {

class Database;

/// Accounts, their access tokens and the one-shot tickets that admit them to a game server.
/// Thread-safe; a call that cannot be served throws a Refusal.
class Accounts {
public:
    struct Session {
        std::string token;
        int64_t expires = 0; ///< Unix seconds.
    };
    struct Identity {
        std::string account;
        std::string character;
    };

    Accounts(Database& database, UnixClock clock);

    /// These two hash the password, which takes 0.1 s and 64 MiB.
    void Register(const std::string& login, const std::string& password);
    Session LogIn(const std::string& login, const std::string& password);

    void LogOut(const std::string& token);

    /// Signs in without a password, for whoever can open the database file anyway.
    /// A new login gets an account that has none. One that has a password is refused: someone else
    /// may have registered it, and would share the character.
    Session OpenLocalSession(const std::string& login);

    std::string IssueTicket(const std::string& token);
    Identity ConsumeTicket(const std::string& ticket);

private:
    /// Once a second at most, so that guessing cannot fill the disk.
    void LogRefusal(std::string_view login, std::string_view reason);

    Database& database;
    UnixClock clock;
    LoginThrottle throttle;
    std::atomic<int64_t> refusalLoggedAt = 0;
};

} // namespace Zolvan::Backend
