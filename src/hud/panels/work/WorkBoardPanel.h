/*
 * Holds the widgets and the three counters of the front page, so that a redraw needs only these
 * and the current business state.
 */
#pragma once

#include "hud/panels/work/WorkView.h"

namespace Zolvan {

struct WorkContract;

/// The exchange's front page: payouts, the active contract, other players' orders, and hiring.
class WorkBoardPanel final : public WorkView {
public:
    explicit WorkBoardPanel(CompactCityHud& hud);

    void Refresh() override;

private:
    struct OfferRow {
        Ref<UiText> label;
        Ref<UiButton> button;
    };

    void BuildOffers();
    void BuildHiring();
    std::string ActiveText() const;
    void RefreshOffers();
    void RefreshHiring();
    const WorkContract* OfferInRow(size_t row) const;
    void ChooseOffer(size_t row);
    void Advance(size_t& choice);

    Ref<UiText> summary;
    Ref<UiText> active;
    Ref<UiText> footer;
    Ref<UiButton> route;
    Ref<UiButton> claim;
    Ref<UiButton> cancel;
    Ref<UiButton> post;
    Ref<UiButton> kindButton;
    Ref<UiButton> payButton;
    Ref<UiButton> more;
    std::array<OfferRow, 2> rows;
    // This and the two choices below are raised by a press and brought back into range by Refresh,
    // so index with them only after a refresh.
    size_t page = 0;
    size_t kindChoice = 0;
    size_t payChoice = 0;
};

} // namespace Zolvan
