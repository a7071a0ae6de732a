#pragma once

#include <stdexcept>

namespace Zolvan::Backend {

enum class Status {
    BadRequest = 400,
    Unauthorized = 401,
    NotFound = 404,
    Conflict = 409,
    TooLarge = 413,
    TooManyRequests = 429,
    /// Passing trouble. The game retries a save on this, but drops the player on a 4xx.
    Unavailable = 503,
};

/// Ends a call with an error status; the transaction it unwinds through is rolled back.
/// The reason goes to the caller, so it never holds a secret.
class Refusal : public std::runtime_error {
public:
    Refusal(Status status, const char* reason) : std::runtime_error(reason), status(status) {}

    Status status;
};

inline void Require(bool condition, Status status, const char* reason)
{
    if (!condition)
        throw Refusal(status, reason);
}

} // namespace Zolvan::Backend
