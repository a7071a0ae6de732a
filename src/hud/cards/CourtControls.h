#pragma once

#include "hud/HudElement.h"

namespace Zolvan {

class NetworkSportCourt;

/// On a sport court: the score, and the buttons and keys that kick and pass.
class CourtControls final : public HudElement {
public:
    explicit CourtControls(CompactCityHud& hud);

    void Update(bool free) override;

private:
    Ref<NetworkSportCourt> CourtUnderfoot() const;
    void Kick(bool isPass) const;

    Ref<UiButton> kick;
    Ref<UiButton> pass;
    Ref<UiImage> scoreCard;
    Ref<UiText> score;
};

} // namespace Zolvan
