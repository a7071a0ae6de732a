#pragma once

#include "hud/HudElement.h"

namespace Zolvan {

class NetworkCombat;

/// The jump button, and the fight button that folds the combat controls out and away.
class ActionButtons final : public HudElement {
public:
    explicit ActionButtons(CompactCityHud& hud);

    Ref<UiButton> FightButton() const { return fight; }
    Ref<UiButton> JumpButton() const { return jump; }

    void Update(bool free) override;

private:
    Ref<NetworkCombat> combat;
    Ref<UiGroup> combatControls;
    Ref<UiButton> fight;
    Ref<UiButton> jump;
};

} // namespace Zolvan
