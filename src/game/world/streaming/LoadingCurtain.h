#pragma once

#include "engine/scene/Component.h"

#include <functional>

namespace Zolvan {

class UiText;

/// Covers the screen while the player's surroundings load, with a button to give up.
class LoadingCurtain final : public Component {
public:
    /// It starts shown.
    static LoadingCurtain& Build(SceneObject& parent, std::function<void()> cancel);

    /// An empty notice says that the place is loading.
    void Show(std::string_view notice, std::string_view status);
    void Hide() { Object().SetActive(false); }

private:
    Ref<UiText> message;
};

} // namespace Zolvan
