#pragma once

#include "game/economy/work/WorkContract.h"
#include "game/economy/work/WorkCredit.h"

#include <vector>

namespace Zolvan {

/// The exchange as one player sees it. Times in Unix seconds of the account service, which
/// `NetworkBusiness` turns into the game server's.
struct WorkBoard {
    std::string actor;
    WorkContract active; ///< Has an empty id when there is none.
    std::vector<WorkContract> offers;
    std::vector<WorkCredit> credits;
    int64_t npcAvailableAt = 0; ///< From when the next city contract may be taken.
    int64_t serverNow = 0;      ///< By the service's own clock.
};
BOOST_DESCRIBE_STRUCT(WorkBoard, (), (actor, active, offers, credits, npcAvailableAt, serverNow))

} // namespace Zolvan
