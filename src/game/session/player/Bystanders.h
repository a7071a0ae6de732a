#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Vec3.h"

namespace Zolvan {

class NetworkPlayer;

/// Another player on foot who stands where `player` is to be put down, if there is one.
Ref<NetworkPlayer> BystanderAt(Vec3 point, const NetworkPlayer& player);

} // namespace Zolvan
