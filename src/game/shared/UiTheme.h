#pragma once

#include "engine/core/Color.h"

/// The colours that every screen of the game shares.
namespace Zolvan::UiTheme {

constexpr Color Panel{0.025f, 0.055f, 0.075f, 0.98f};
/// A row or a well inside a panel.
constexpr Color Inset{0.065f, 0.125f, 0.15f, 1};
/// A small card that floats over the world.
constexpr Color Overlay{0.025f, 0.06f, 0.075f, 0.88f};
constexpr Color Button{0.08f, 0.22f, 0.27f, 0.93f};
/// The chosen tab, or the one action that a panel is for.
constexpr Color Selected{0.12f, 0.4f, 0.38f, 1};
constexpr Color Danger{0.42f, 0.17f, 0.15f, 0.98f};
constexpr Color Field{0.12f, 0.18f, 0.23f, 1};
constexpr Color Track{0.1f, 0.17f, 0.2f, 1};
constexpr Color Accent{0.2f, 0.72f, 0.64f, 1};
constexpr Color Gold{0.92f, 0.75f, 0.4f, 1};
constexpr Color Heading{0.96f, 0.9f, 0.76f, 1};
constexpr Color Muted{0.62f, 0.77f, 0.79f, 1};
/// For `UiText::outlineColor` on text that stands directly over the world.
constexpr Color Outline{0.01f, 0.03f, 0.04f, 0.85f};

} // namespace Zolvan::UiTheme
