/*
 * Picks a scheduled but inactive walker and pins it, turned to a fixed rotation, at the spot where
 * the collision is staged.
 */
#include "scenarios/work/people/CitizenFixture.h"

#include "game/conflict/incidents/CityIncident.h"
#include "game/population/citizens/RobotCitizen.h"
#include "scenarios/harness/Lookups.h"

namespace Zolvan {

NpcActor& NearestWalker()
{
    // Robots and citizens with a CityIncident are passed over, so the collision happens to an
    // ordinary human walker.
    std::vector<Ref<NpcActor>> walkers;
    for (const auto& [id, npc] : NpcActor::All())
        if (npc->Scheduled() && !npc->Active() && npc->Rig()->activity == AmbientActivity::Walk &&
            !npc->Get<CityIncident>() && !npc->Get<RobotCitizen>())
            walkers.push_back(npc);
    return *Nearest(walkers, CollisionPoint);
}

std::unique_ptr<PinnedCitizen> FreezeFixture(NpcActor& npc)
{
    npc.Object().SetRotation(Quat::Identity);
    return std::make_unique<PinnedCitizen>(npc, CollisionPoint);
}

} // namespace Zolvan
