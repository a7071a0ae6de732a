/*
 * Declares the coffee business window, which keeps only interface state of its own: two pending
 * confirmations and whether cargo was carried at the last update. Everything about the business
 * itself is read from NetworkBusiness.
 */
#pragma once

#include "hud/HudPanel.h"
#include "hud/cards/ProximityPrompt.h"

namespace Zolvan {

class NetworkBusiness;
enum class BusinessAction : uint8_t;

/// The player's coffee point. Founding and building take a second press.
class BusinessPanel final : public HudPanel {
public:
    explicit BusinessPanel(CompactCityHud& hud);

    const Ref<UiButton>& BuyButton() const { return buy; }
    const Ref<UiButton>& SupplyButton() const { return supply; }
    const Ref<UiButton>& DeliverButton() const { return deliver; }
    const Ref<UiButton>& CollectButton() const { return collect; }

    void Refresh() override;
    void Update(bool free) override;

private:
    // Drops a half-finished confirmation, so a first press made before closing cannot count after
    // reopening.
    void OnOpened() override { confirmingFounding = confirmingUpgrade = false; }

    // Takes the flag by reference because each press flips it.
    void RequestIfConfirmed(bool& confirming, BusinessAction action);
    std::string StateText() const;
    std::string UpgradeCaption() const;
    void FollowCargo();

    Ref<NetworkBusiness> business;
    ProximityPrompt prompt;
    Ref<SceneObject> shopMarker;
    Ref<SceneObject> warehouseMarker;
    Ref<UiText> text;
    Ref<UiButton> buy;
    Ref<UiButton> supply;
    Ref<UiButton> deliver;
    Ref<UiButton> collect;
    Ref<UiButton> upgrade;
    bool confirmingFounding = false;
    bool confirmingUpgrade = false;
    bool carriedCargo = false;
};

} // namespace Zolvan
