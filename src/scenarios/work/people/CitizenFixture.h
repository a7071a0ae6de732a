#pragma once

#include "scenarios/world/npc/PinnedCitizen.h"

namespace Zolvan {

/// Open, level pavement where a citizen is stood to be run into.
inline constexpr Vec3 CollisionPoint{-7, 0.12, -300};

/// The calm human walker nearest to `CollisionPoint` who is out at this hour. Throws for none.
NpcActor& NearestWalker();

/// Stands the citizen at `CollisionPoint`, facing north, for as long as the result lives.
std::unique_ptr<PinnedCitizen> FreezeFixture(NpcActor& npc);

} // namespace Zolvan
