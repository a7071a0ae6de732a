/*
 * Answers where the city's viewer is, from the streamer's owner or from one spectator point kept
 * for the whole process.
 */
#include "game/population/Audience.h"

#include "engine/net/NetworkClock.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan::Audience {
namespace {

Viewer spectator;

} // namespace

Viewer Player()
{
    const Ref<NetworkPlayer> owner = WorldChunkStreamer::ActiveOwner();
    return owner && owner->IsClient() ? Viewer(owner->Position()) : spectator;
}

Viewer ViewGoal()
{
    // Here a spectator point wins over the player, whereas in `Player` a client's own player wins
    // over it.
    return !spectator && Player() ? Viewer(WorldChunkStreamer::Active()->ViewGoal()) : spectator;
}

void SetSpectator(Viewer point)
{
    spectator = point;
}

double Time()
{
    return NetworkClock::Available() ? NetworkClock::Now() : Clock::Game();
}

} // namespace Zolvan::Audience
