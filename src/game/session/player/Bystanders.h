#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Vec3.h"

namespace Zolvan {

class NetworkPlayer;

/// Another player on foot who stands where `player` is to be put down, or too close to leave that
/// much room, if there is one.
Ref<NetworkPlayer> BystanderAt(Vec3 point, const NetworkPlayer& player, float room = 0.9f);

/// The place, or one a step away on the same floor when somebody stands there.
Vec3 BesideBystanders(Vec3 place, const NetworkPlayer& player);

/// Friends who arrive at the same moment see each other late: the first to have joined moves on.
bool MustMakeRoom(Vec3 arrival, const NetworkPlayer& player);

} // namespace Zolvan
