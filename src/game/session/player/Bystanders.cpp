#include "game/session/player/Bystanders.h"

#include "engine/scene/Objects.h"
#include "game/session/player/NetworkPlayer.h"

namespace Zolvan {

Ref<NetworkPlayer> BystanderAt(Vec3 point, const NetworkPlayer& player, float room)
{
    return Objects::FindFirst<NetworkPlayer>([&](const NetworkPlayer& other) {
        return &other != &player && other.IsSpawned() && !other.InTransport() &&
               Distance(other.Position(), point) < room;
    });
}

} // namespace Zolvan
