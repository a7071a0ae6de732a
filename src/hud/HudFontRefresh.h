#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"

#include <memory>

namespace Zolvan {

class Font;
class UiText;
struct UiTextDisplay;

/// Gives every interface text outside input fields the same lettering, whoever built it: it is
/// measured in `interfaceFont` and drawn in `displayFont`, with the rouble sign spelled out.
class HudFontRefresh final : public Component {
public:
    std::shared_ptr<Font> interfaceFont;
    /// Without it the component does nothing.
    std::shared_ptr<Font> displayFont;

    /// How many texts have been bound so far.
    int RefreshCount() const { return refreshCount; }

private:
    void OnEnabled() override { nextScan.Reset(); }
    void OnLate() override;
    int LateOrder() const override;
    void OnDestroyed() override;

    std::shared_ptr<const UiTextDisplay> display;
    Cooldown nextScan;
    int refreshCount = 0;
};

} // namespace Zolvan
