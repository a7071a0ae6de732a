#pragma once

#include <cstdint>
#include <list>
#include <mutex>
#include <string>

namespace Zolvan::Backend {

/// Stops password guessing: ten failures for one login within a minute close it for a while.
class LoginThrottle {
public:
    /// False when the login is closed. Otherwise the attempt counts as a failure until it is
    /// forgiven, so that guesses sent side by side cannot outrun the limit.
    [[nodiscard]] bool Begin(const std::string& login, int64_t now);
    void Forgive(const std::string& login);

private:
    struct Attempt {
        std::string login;
        int64_t time;
    };

    std::mutex mutex;
    std::list<Attempt> attempts; ///< Newest first.
};

} // namespace Zolvan::Backend
