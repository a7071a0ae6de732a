#pragma once

#include <cstdint>
#include <string>

namespace Zolvan {

/// A signed-in session passed to the game by whatever launched it. On a desktop it is the JSON file
/// named by ZOLVAN_LAUNCH_FILE.
struct LaunchHandOff {
    enum class Outcome : uint8_t { Nothing, Unreadable, Received };

    Outcome outcome = Outcome::Nothing;
    std::string session;
    std::string login;
    int64_t expiresAt = 0; ///< Unix milliseconds.

    /// Consumes the hand-off, so that it is seen only once.
    static LaunchHandOff Take();
};

} // namespace Zolvan
