#pragma once

#include "game/shared/Cooldown.h"
#include "hud/HudElement.h"

namespace Zolvan {

class ContractDirectionGraphic;

/// A card in the slot at the top centre that says where the current task is. All of it is a button.
class CompassCard : public HudElement {
public:
    bool Visible() const { return card->Object().ActiveInHierarchy(); }
    /// The title, the step and the details, a line each.
    std::string Caption() const;

protected:
    static constexpr Vec2 Size{530, 166};
    static constexpr Color Hint{0.46f, 0.91f, 0.82f};

    CompassCard(CompactCityHud& hud, std::string name, std::function<void()> onTap);

    UiText& AddLine(std::string name, Vec2 position, Vec2 size, float fontSize, Color color);
    void AddArrow(std::string name, Vec2 position, float size);

    /// The owner is in the game and the world around it has loaded.
    bool InWorld() const;
    /// True at most once in that many unscaled seconds.
    bool RefreshDue(double seconds);

    Ref<UiButton> card;
    Ref<UiText> title;
    Ref<UiText> step;
    Ref<UiText> details;
    Ref<ContractDirectionGraphic> arrow;
    Cooldown nextRefresh;
};

} // namespace Zolvan
