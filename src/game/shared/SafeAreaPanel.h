#pragma once

#include "engine/ui/UiElement.h"

namespace Zolvan {

/// Keeps its rectangle inside the part of the screen that notches and system bars leave free. Its
/// parent must span the screen.
class SafeAreaPanel final : public UiElement {
public:
    enum class Simulation : uint8_t { Device, NoCutout, SideCutout };

    /// In pixels.
    static Rect EffectiveArea();
    static Rect Simulate(int width, int height, Simulation mode, const Rect& deviceArea);
    /// The area as fractions of the screen; the whole screen for one that makes no sense.
    static Rect Normalize(int width, int height, const Rect& area);

    void ApplySafeArea();

private:
    void OnEnabled() override { ApplySafeArea(); }
    void OnFrame() override;

    Rect lastSafeArea;
    Vec2 lastScreenSize;
};

} // namespace Zolvan
