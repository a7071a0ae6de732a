/*
 * Turns the window's safe area from pixels into fractions of the screen and spans the panel over
 * them. Each frame compares the area and the window size with those last applied, and lays the
 * panel out again only after a change.
 */
#include "game/shared/SafeAreaPanel.h"

#include "engine/os/Window.h"

namespace Zolvan {
namespace {

constexpr Rect WholeScreen{0, 0, 1, 1};

} // namespace

Rect SafeAreaPanel::EffectiveArea()
{
    return Window::SafeArea();
}

Rect SafeAreaPanel::Simulate(int width, int height, Simulation mode, const Rect& deviceArea)
{
    if (mode == Simulation::Device)
        return deviceArea;
    const Vec2 screen{width, height};
    if (mode == Simulation::NoCutout)
        return Rect::Between(Vec2::Zero, screen);
    // A screen of 1000 by 500 gives x 80, y 15, width 890 and height 470.
    return {screen.x * 8 / 100, screen.y * 3 / 100, screen.x * 89 / 100, screen.y * 94 / 100};
}

Rect SafeAreaPanel::Normalize(int width, int height, const Rect& area)
{
    if (width < 1 || height < 1 || !area.Min().IsFinite() || !area.Size().IsFinite())
        return WholeScreen;
    const Vec2 screen{width, height};
    const Rect fractions =
        WholeScreen.Intersection(Rect::Between(area.Min() / screen, area.Max() / screen));
    // An area that is empty or wholly off the screen would collapse the panel, so it gets the
    // whole screen instead.
    return fractions.width > 0 && fractions.height > 0 ? fractions : WholeScreen;
}

void SafeAreaPanel::ApplySafeArea()
{
    const Vec2 screen = Window::Size();
    if (screen.x <= 0 || screen.y <= 0)
        return;
    lastSafeArea = EffectiveArea();
    lastScreenSize = screen;
    const Rect fractions = Normalize(int(screen.x), int(screen.y), lastSafeArea);
    Frame().Span(fractions.Min(), fractions.Max());
}

void SafeAreaPanel::OnFrame()
{
    if (lastSafeArea != EffectiveArea() || lastScreenSize != Window::Size())
        ApplySafeArea();
}

} // namespace Zolvan
