/*
 * Declares the backpack panel, whose open state is not stored but read from the panel object
 * itself. Other views follow it through OpenChanged or ask IsOpen.
 */
#pragma once

#include "engine/scene/Component.h"

#include <vector>

namespace Zolvan {

class InventorySlotView;
class NetworkHealth;
class NetworkInventory;
class NetworkPlayer;
class UiButton;
class UiText;

/// The owner's backpack panel.
class InventoryView final : public Component {
public:
    Ref<NetworkInventory> inventory;
    Ref<NetworkHealth> health;
    Ref<NetworkPlayer> player;
    Ref<SceneObject> panel;
    Ref<SceneObject> reticle; ///< Optional; only ever hidden here.
    Ref<UiButton> bagButton;
    Ref<UiButton> closeButton;
    Ref<UiButton> useButton;
    Ref<UiText> selectedName;
    std::vector<Ref<InventorySlotView>> slots;

    // Raised after the panel has changed, with true for open.
    Event<bool> OpenChanged;

    // A missing panel counts as closed, which lets Close run without it.
    bool IsOpen() const { return panel && panel->ActiveSelf(); }
    UiButton& UseButton() const { return *useButton; }
    int RefreshCount() const { return refreshCount; }

    void Toggle();
    void Close();
    void SetDriving(bool driving);
    void SelectSlot(int index);
    void Use();

private:
    friend struct TestAccess;

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    void OnHealthChanged();
    void ShowPanel(bool shown);
    void Refresh();
    void RefreshUse();

    // Stays -1 until a slot is chosen and is passed to the inventory as it is, so GetSlot and
    // CanUseLocally have to accept -1.
    int selected = -1;
    int refreshCount = 0;
};

} // namespace Zolvan
