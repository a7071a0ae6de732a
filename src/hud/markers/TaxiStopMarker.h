#pragma once

#include "hud/markers/GoalBeacon.h"

namespace Zolvan {

/// The beacon on the stop that the owner's taxi order leads to.
class TaxiStopMarker final : public GoalBeacon {
public:
    void Initialize(NetworkPlayer& owner);

private:
    std::optional<Vec3> Goal(const NetworkPlayer& owner, std::string& caption) const override;
};

} // namespace Zolvan
