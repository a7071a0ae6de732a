#pragma once

#include "hud/ModalRules.h"

#include <memory>
#include <span>

namespace Zolvan {

class CompactCityHud;
class HudElement;

struct HudRow {
    std::unique_ptr<HudElement> (*build)(CompactCityHud& hud);
    ModalRules rules; ///< Unused for an element that is not a panel.
};

/// Everything the HUD is made of, in the order of building and of updating.
std::span<const HudRow> HudTable();

} // namespace Zolvan
