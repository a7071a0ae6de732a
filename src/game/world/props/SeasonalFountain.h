#pragma once

#include "engine/scene/Component.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

class Renderer;
class WorldClimate;

/// Switches a fountain off for the winter.
class SeasonalFountain final : public Component {
public:
    Ref<Renderer> jets;

    void Refresh(const Ref<WorldClimate>& climate);

private:
    void OnFrame() override;

    /// Unscaled seconds.
    Cooldown nextUpdate;
};

} // namespace Zolvan
