#pragma once

#include <stdexcept>
#include <string>

namespace Zolvan::Backend {

enum class Status {
    Ok = 200,
    BadRequest = 400,
    Unauthorized = 401,
    NotFound = 404,
    Conflict = 409,
    TooLarge = 413,
    TooManyRequests = 429,
    HeadTooLarge = 431,
    /// Passing trouble. The game retries a save, unless it is refused with a 400 or 409.
    Unavailable = 503,
};

/// Ends a call with an error status; the transaction it unwinds through is rolled back.
/// The reason goes to the caller, so it is a plain phrase: no secret, and nothing to escape.
class Refusal : public std::runtime_error {
public:
    Refusal(Status status, const char* reason) : std::runtime_error(reason), status(status) {}

    /// The body of the reply.
    std::string Json() const { return std::string(R"({"error":")") + what() + R"("})"; }

    Status status;
};

inline void Require(bool condition, Status status, const char* reason)
{
    if (!condition)
        throw Refusal(status, reason);
}

} // namespace Zolvan::Backend
