/*
 * Declares a HUD component that is wired from outside through its public references and looks up
 * the rest itself when created. Its state is small: the target that the goal logic picks and the
 * marker follows, and the time at which the current notice ends.
 */
#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"
#include "game/shared/LateStage.h"

#include <string>

namespace Zolvan {

class Camera;
class InventoryView;
class NetworkCourierJob;
class NetworkHealth;
class NetworkWallet;
class NetworkWardrobe;
class QuestJournal;
class UiButton;
class UiRect;
class UiText;

/// The owner's balance line, the courier job's goal and notices, and the marker on its target.
class CourierHud final : public Component {
public:
    Ref<NetworkWallet> wallet;
    Ref<NetworkCourierJob> job;
    Ref<NetworkHealth> health;
    Ref<InventoryView> inventoryView;
    Ref<Camera> localCamera;
    Ref<SceneObject> content;
    Ref<SceneObject> taskPanel;
    Ref<UiText> balance;
    Ref<UiText> goal;
    Ref<UiText> notice;
    Ref<UiButton> cancel;
    Ref<UiRect> marker;

    const std::string& BalanceText() const;
    const std::string& GoalText() const;
    // Null while the HUD is disabled or the goal has no place to point at.
    const Ref<SceneObject>& NavigationTarget() const { return target; }
    bool MarkerVisible() const;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnLate() override;
    int LateOrder() const override { return LateStage::Hud; }
    void OnDisabled() override;

    void Refresh();
    void ChooseGoal();
    Ref<SceneObject> FirstPurchase() const;
    void ShowNotice(std::string_view text, double seconds);
    void OnBackpackToggled(bool open);
    void PlaceMarker();

    Ref<UiText> markerLabel;
    Ref<SceneObject> target;
    // Optional: without it there are no wardrobe notices and no first-purchase goal.
    Ref<NetworkWardrobe> wardrobe;
    Ref<QuestJournal> journal;
    // Spaces out the refreshes that no event asks for.
    Cooldown refresh;
    double noticeUntil = 0; ///< Unscaled seconds.
};

} // namespace Zolvan
