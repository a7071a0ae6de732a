#pragma once

#include "hud/cards/CompassCard.h"

namespace Zolvan {

class NetworkBusiness;
struct WorkContract;

/// Leads to the active contract's goal or, without one, reminds the player of unclaimed payouts.
class WorkCompass final : public CompassCard {
public:
    explicit WorkCompass(CompactCityHud& hud);

    void Tap();
    void Update(bool free) override;

private:
    /// There is a contract, a fresh board lists it and its time has not run out.
    bool Underway() const;
    void ShowContract(const WorkContract& contract);
    void ShowPayouts();
    std::string ActionLine(const WorkContract& contract) const;
    bool StandsAtTheWheel() const;
    void FitActionLine();

    Ref<NetworkBusiness> business;
    Ref<UiText> action;
};

} // namespace Zolvan
