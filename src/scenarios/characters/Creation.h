#pragma once

#include "game/session/player/NetworkIdentity.h"

namespace Zolvan {

/// Asks for a profile, waits for the server's answer, whatever it is, and then that many seconds.
inline Routine AskToCreate(Ref<NetworkIdentity> identity, CharacterProfile profile, double seconds)
{
    const Tracked listener;
    bool answered = false;
    identity->Changed.Subscribe(listener, [&answered] { answered = true; });
    identity->Create(profile);
    co_await Until([&] { return answered; });
    co_await Seconds(seconds);
}

} // namespace Zolvan
