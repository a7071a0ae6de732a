#pragma once

#include "hud/markers/GoalBeacon.h"

namespace Zolvan {

/// The ring on the next checkpoint of the owner's sprint.
class EventRaceMarker final : public GoalBeacon {
public:
    void Initialize(NetworkPlayer& owner);

private:
    std::optional<Vec3> Goal(const NetworkPlayer& owner, std::string& caption) const override;
};

} // namespace Zolvan
