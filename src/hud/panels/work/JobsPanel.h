#pragma once

#include "hud/HudPanel.h"

namespace Zolvan {

/// The taxi job, and the ways to the other kinds of work.
class JobsPanel final : public HudPanel {
public:
    explicit JobsPanel(CompactCityHud& hud);

    const std::string& TaxiText() const { return text->text; }
    const Ref<UiButton>& OrderButton() const { return order; }

    void Refresh() override;

private:
    void TrackTaxi();
    /// The journal leads to each stop of an order as it comes up.
    void FollowTaxiOrder();
    void ShowCourierJob();
    void ShowServices();

    Ref<UiText> text;
    Ref<UiButton> order;
    Ref<UiButton> track;
    Ref<UiButton> cancel;
    double noTaxiUntil = 0;
};

} // namespace Zolvan
