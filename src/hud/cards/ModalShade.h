#pragma once

#include "hud/HudElement.h"

namespace Zolvan {

/// Dims the city behind an open panel. It takes no hits.
class ModalShade final : public HudElement {
public:
    explicit ModalShade(CompactCityHud& hud);

    void Update(bool free) override;

private:
    Ref<UiImage> shade;
};

} // namespace Zolvan
