#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

class NetworkHealth;
class UiImage;
class UiText;

/// The owner's health bar, with the injuries under it, and the panel shown while unconscious.
class HealthView final : public Component {
public:
    Ref<NetworkHealth> health;
    Ref<UiImage> fill;
    Ref<UiText> valueText;
    Ref<SceneObject> unconsciousPanel;

    const std::string& Caption() const;
    bool UnconsciousPanelVisible() const { return unconsciousPanel->ActiveSelf(); }

private:
    friend struct TestAccess;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    void Refresh();
    void AddInjuriesText();

    Ref<UiText> injuriesText;
    Cooldown refreshes;
};

} // namespace Zolvan
