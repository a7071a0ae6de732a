#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Vec3.h"

namespace Zolvan {

class NetworkPlayer;

/// Another player on foot who stands where `player` is to be put down, or too close to leave that
/// much room, if there is one.
Ref<NetworkPlayer> BystanderAt(Vec3 point, const NetworkPlayer& player, float room = 0.9f);

} // namespace Zolvan
