#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Lends the portrait's camera the malls' fill light, and the world its own value back.
class CharacterPortraitLight final : public Component {
private:
    void OnEnabled() override;
    void OnDisabled() override;

    float previous = 0;
};

} // namespace Zolvan
