#include "game/population/Audience.h"

#include "engine/net/NetworkClock.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan::Audience {

Viewer Player()
{
    const Ref<NetworkPlayer> owner = WorldChunkStreamer::ActiveOwner();
    return owner && owner->IsClient() ? Viewer(owner->Position()) : std::nullopt;
}

Viewer ViewGoal()
{
    return Player() ? Viewer(WorldChunkStreamer::Active()->ViewGoal()) : std::nullopt;
}

double Time()
{
    return NetworkClock::Available() ? NetworkClock::Now() : Clock::Game();
}

} // namespace Zolvan::Audience
