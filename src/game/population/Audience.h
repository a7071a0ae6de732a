#pragma once

#include "engine/core/Vec3.h"

#include <optional>

/// For whom the city is shown. A viewer exists only on a client with a local player.
namespace Zolvan::Audience {

using Viewer = std::optional<Vec3>;

/// Where the local player stands.
Viewer Player();

/// What the world streams around, which a debug flight or a teleport takes away from the player.
Viewer ViewGoal();

inline bool Within(const Viewer& viewer, Vec3 point, float range)
{
    return viewer && DistanceSquared(*viewer, point) < range * range;
}

inline bool PlayerWithin(Vec3 point, float range)
{
    return Within(Player(), point, range);
}

/// Stands in for the player of a process that has none, such as one that only takes pictures.
void SetSpectator(Viewer point);

/// The shared clock, or this process's own where there is no network.
double Time();

} // namespace Zolvan::Audience
