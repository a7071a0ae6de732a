#pragma once

#include "game/shared/Cooldown.h"

namespace Zolvan {

/// Spaces out a player's requests of one kind by the same wait on both sides: the server drops one
/// that follows too soon, and until then the owner's buttons are out of use.
class RequestPace {
public:
    explicit RequestPace(double seconds) : seconds(seconds) {}

    /// On the owner's side, as is `Ready`: makes a `ServerCall`.
    void Send(const auto& call, const auto&... arguments)
    {
        call(arguments...);
        sent.Start(seconds + JitterSeconds);
    }
    bool Ready() const { return sent.Ready(); }

    /// On the server: false for a request to drop.
    [[nodiscard]] bool TryTake() { return taken.TryStart(seconds); }

private:
    /// Two requests may reach the server this much closer together than they were made.
    static constexpr double JitterSeconds = 0.2;

    double seconds;
    Cooldown sent;
    Cooldown taken;
};

} // namespace Zolvan
