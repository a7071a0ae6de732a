#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

#include <string>
#include <string_view>

namespace Zolvan {

class UiButton;
class UiText;

/// The interaction button of the owner's interface.
class InteractionView final : public Component {
public:
    /// Shown and hidden as a whole, so it must not be this component's own object.
    Ref<SceneObject> actionRoot;
    Ref<UiButton> actionButton;
    Ref<UiText> actionText;

    Event<> Pressed;

    /// An empty caption hides the button.
    void Show(std::string_view caption);
    bool IsShown() const;
    const std::string& Caption() const;
    const Ref<UiButton>& ActionButton() const { return actionButton; }

private:
    void OnCreated() override;
    void OnDisabled() override;
};

} // namespace Zolvan
