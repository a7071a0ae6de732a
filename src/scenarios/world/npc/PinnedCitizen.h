#pragma once

#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/simulation/NpcActor.h"

namespace Zolvan {

/// Stands a citizen at a point, at any hour, and gives it back its own ways at the end.
class PinnedCitizen {
public:
    PinnedCitizen(NpcActor& actor, Vec3 point)
        : rig(actor.Rig()), route(std::exchange(rig->route, {point})),
          schedule(std::exchange(rig->schedule, ResidentSchedule::Always)),
          speed(std::exchange(rig->speed, 0.0f))
    {
        rig->Object().SetPosition(point);
    }

    PinnedCitizen(const PinnedCitizen&) = delete;
    PinnedCitizen& operator=(const PinnedCitizen&) = delete;

    ~PinnedCitizen()
    {
        if (!rig)
            return;
        rig->SetRoute(std::move(route));
        rig->schedule = schedule;
        rig->speed = speed;
    }

private:
    Ref<AmbientCitizen> rig;
    std::vector<Vec3> route;
    ResidentSchedule schedule;
    float speed;
};

} // namespace Zolvan
