#pragma once

#include "engine/scene/Component.h"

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
    double nextUpdate = 0;
};

} // namespace Zolvan
