#pragma once

#include <optional>

namespace Zolvan {

/// Where one modal panel departs from the next. All of them close every other view on opening,
/// hold the player's input while open, answer Escape and shrink to fit the screen.
struct ModalRules {
    static constexpr double EveryFrame = 0;

    /// How often an open panel is refreshed, in unscaled seconds; without it, only on opening.
    std::optional<double> refreshSeconds;
    bool closesOnDeath = true;
    /// Canvas units kept free around the window.
    float screenMargin = 16;
};

} // namespace Zolvan
