#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Binds the `WorldText` beside it to its font's atlas, whatever material it is drawn with.
class WorldSign final : public Component {
public:
    void RefreshAtlas();

private:
    void OnEnabled() override { RefreshAtlas(); }
};

} // namespace Zolvan
