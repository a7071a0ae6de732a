#pragma once

#include "game/session/progression/PersonalProgress.h"

#include <deque>
#include <optional>
#include <string>

namespace Zolvan {

/// Where a character stands on the personal path.
struct JourneyStanding {
    int level = 0;
    int claimed = 0; ///< One bit for each goal, like `ready`.
    int ready = 0;
    PersonalProgressFacts facts;
};

/// The toasts that wait to be shown, oldest first.
class JourneyNotices {
public:
    static constexpr size_t Capacity = 4;

    /// Queues what is worth telling about the change. Of several goals it names the pinned one.
    void Announce(const JourneyStanding& before, const JourneyStanding& now, int pinnedGoal);
    /// A full queue drops its oldest notice.
    void Queue(std::string text);
    std::optional<std::string> Take();
    void Clear() { waiting.clear(); }

private:
    void AnnounceSkillGains(const PersonalProgressFacts& before, const PersonalProgressFacts& now);

    std::deque<std::string> waiting;
};

} // namespace Zolvan
