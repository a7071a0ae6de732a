#pragma once

#include "hud/HudElement.h"

namespace Zolvan {

/// A card at the bottom centre that offers a ride or describes one. Its one action answers E.
class PassengerCard : public HudElement {
public:
    bool Visible() const { return card->ActiveInHierarchy(); }
    /// Its action can be used. A card that only tells when the next train comes has none.
    bool Offers() const { return bool(run); }
    const std::string& Caption() const { return caption->text; }

    /// Does what the card offers; nothing when it offers nothing.
    void Use();
    void Update(bool free) final;

protected:
    struct Offer {
        std::string caption;
        std::string_view action;
        std::function<void()> run; ///< Empty while the action is disabled.
    };

    struct Look {
        std::string name;
        std::string action;
        float bottom;
        Vec2 size;
        float fontSize;
        Color color;
    };

    PassengerCard(CompactCityHud& hud, Look look);

    virtual std::optional<Offer> CurrentOffer() = 0;
    Vec3 Chest() const;

private:
    Ref<SceneObject> card;
    Ref<UiText> caption;
    Ref<UiButton> button;
    std::function<void()> run;
};

} // namespace Zolvan
