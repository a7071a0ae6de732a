#pragma once

#include <cstdint>

namespace Zolvan {

/// A key by its place on the keyboard, so that W A S D stay put under a Russian layout.
// clang-format off
enum class Key : uint8_t {
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Left, Right, Up, Down, Home, End, PageUp, PageDown,
    Space, Enter, KeypadEnter, Escape, Tab, Backspace, Delete,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,
    Count
};
// clang-format on

enum class MouseButton : uint8_t { Left, Right, Middle, Count };

} // namespace Zolvan
