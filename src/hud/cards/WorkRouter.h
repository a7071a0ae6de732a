#pragma once

#include "hud/HudElement.h"

namespace Zolvan {

/// Keeps "WorkDestination", with its beacon and walking route, on the active contract's next goal.
class WorkRouter final : public HudElement {
public:
    explicit WorkRouter(CompactCityHud& hud);

    /// Shows the way to the active contract on the map; nothing without one.
    void TrackWork();

    /// Once the server's board lists this contract, the journal tracks it and the work views close.
    void ExpectContract(int job);
    bool Tracked() const;

    void Update(bool free) override;

private:
    Ref<SceneObject> target;
    std::optional<int> expectedJob;
    double expectedUntil = 0;
    std::string seenOrder;     ///< A new contract is tracked, unless something else is.
    std::string trackedStatus; ///< The contract's status when the journal was last given its step.
};

} // namespace Zolvan
