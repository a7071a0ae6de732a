/*
 * Keeps the recent attempts of all logins in one list in memory, where Begin adds an entry before
 * the password is checked and Forgive takes it out after a success.
 */
#include "backend/accounts/LoginThrottle.h"

#include <algorithm>

namespace Zolvan::Backend {
namespace {

constexpr int MaximumFailures = 10;
constexpr int64_t WindowSeconds = 60;

} // namespace

bool LoginThrottle::Begin(const std::string& login, int64_t now)
{
    const std::lock_guard lock(mutex);
    // Attempts in the future are from before the clock was put back.
    const auto past = [now](const Attempt& attempt) {
        // An attempt made at 100 counts through 159 and is past at 160.
        return attempt.time + WindowSeconds <= now || attempt.time > now;
    };
    while (!attempts.empty() && past(attempts.back()))
        attempts.pop_back();

    const auto sameLogin = [&](const Attempt& attempt) { return attempt.login == login; };
    // A refused attempt is not recorded, so it does not prolong the closure.
    if (std::count_if(attempts.begin(), attempts.end(), sameLogin) >= MaximumFailures)
        return false;
    attempts.push_front({login, now});
    return true;
}

void LoginThrottle::Forgive(const std::string& login)
{
    const std::lock_guard lock(mutex);
    const auto sameLogin = [&](const Attempt& attempt) { return attempt.login == login; };
    // Takes out one entry; earlier failures keep counting.
    const auto newest = std::find_if(attempts.begin(), attempts.end(), sameLogin);
    if (newest != attempts.end())
        attempts.erase(newest);
}

} // namespace Zolvan::Backend
