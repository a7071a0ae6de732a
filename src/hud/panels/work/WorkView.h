#pragma once

#include "hud/HudPanel.h"

namespace Zolvan {

class NetworkBusiness;

/// The base of the four views of the work exchange, which share the canvas "WorkOverlay".
class WorkView : public HudPanel {
protected:
    static constexpr Vec2 FullSize{1080, 940};

    /// What requests other than a posting carry as their amount.
    static constexpr int64_t NominalAmount = 50'000;

    WorkView(CompactCityHud& hud, std::string name, Vec2 size);

    NetworkBusiness& Business() const;
    void Request(const std::string& action, const std::string& id = {}, int job = 0,
                 int64_t amount = NominalAmount);

    /// A fresh board has arrived and the exchange would take a request.
    bool ExchangeFree() const;
    /// Empty once the next city contract may be taken.
    std::string WaitForNextContract() const;
    std::string TimeLeft(int64_t until) const;

    bool IsBandit() const;
};

} // namespace Zolvan
