#pragma once

#include "hud/cards/CompassCard.h"

namespace Zolvan {

class NetworkProgression;

/// Follows the running city event, and shows its result for a while afterwards.
class EventCompass final : public CompassCard {
public:
    explicit EventCompass(CompactCityHud& hud);

    void Update(bool free) override;
    void Reset() override;
    bool ReplacesTaskLine() const override { return Visible(); }

private:
    void DetectResult();
    void ShowRun(std::optional<float> metresToMarker);
    void ShowResult();

    Ref<NetworkProgression> progression;
    Ref<UiImage> progress;
    Ref<UiButton> dismiss;

    /// Empty until the first frame in the world, so that an old refusal is not taken for news.
    std::optional<int> previousRefusals;
    bool wasRunning = false;
    std::optional<double> resultDue;
    std::string result;
    float resultLife = 0; ///< Seconds; runs down only while the card is shown.
};

} // namespace Zolvan
