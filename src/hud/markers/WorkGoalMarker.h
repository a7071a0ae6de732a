#pragma once

#include "hud/markers/GoalBeacon.h"

namespace Zolvan {

/// The beacon on the next point of the owner's work contract.
class WorkGoalMarker final : public GoalBeacon {
public:
    void Initialize(NetworkPlayer& owner);

private:
    std::optional<Vec3> Goal(const NetworkPlayer& owner, std::string& caption) const override;
};

} // namespace Zolvan
