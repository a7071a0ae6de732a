#pragma once

#include "engine/core/Vec3.h"
#include "game/conflict/combat/CombatAction.h"

#include <boost/describe.hpp>

namespace Zolvan {

/// An attack as the server decided it, for every client to show.
struct AttackReport {
    CombatAction action = CombatAction::Punch;
    Vec3 direction;
    Vec3 origin;
    Vec3 point; ///< Where it hit, or the end of its range.
    Vec3 normal;
    bool hit = false;
    bool blood = false;
};
BOOST_DESCRIBE_STRUCT(AttackReport, (), (action, direction, origin, point, normal, hit, blood))

} // namespace Zolvan
