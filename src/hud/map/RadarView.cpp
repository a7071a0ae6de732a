/*
 * Builds the small radar and its two buttons, folds it away on request and redraws it around the
 * point that the owner passes to Refresh. Whether it is folded is not stored apart: the frame's
 * active flag is the state.
 */
#include "hud/map/RadarView.h"

#include "hud/map/CityMapSurface.h"
#include "hud/map/CityNavigation.h"

namespace Zolvan {
namespace {

constexpr float SpanMetres = 310;
constexpr Vec2 MapButtonBelowRadar{-126, -434};
// While the radar is folded the button moves up by 190 units, from -434 to -244, into the space
// that becomes free.
constexpr Vec2 MapButtonAlone{-126, -244};

} // namespace

using namespace UiKit;

RadarView::RadarView(CityNavigation& owner) : group(Cover(owner, "CompactNavigation").Object())
{
    frame = Card(group, "RadarFrame", {-126, -316}, {180, 180}, Anchor::TopRight, UiTheme::Overlay)
                .Frame();
    surface = CityMapSurface::Build(frame->Object(), "Radar", owner, true);
    surface->span = SpanMetres;
    Outlined(Title(frame, "С", {0, 74}, {20, 20}, 14));
    distance = Outlined(Label(frame, {}, {0, -72}, {160, 22}, 14));
    distance->style.bold = true;

    mapButton = Button(
        group, "Карта · M", MapButtonBelowRadar, {180, 42}, [&owner] { owner.Open(); },
        Anchor::TopRight, 18);
    hideButton = Button(
        group, "−", {-27, -242}, {40, 40}, [this] { ToggleFolded(); }, Anchor::TopRight, 18);
}

void RadarView::ToggleFolded()
{
    // This flips the frame's flag, so the two calls of Folded() below already see the new state.
    // They must stay after it.
    SetActive(frame, Folded());
    mapButton->Frame().position = Folded() ? MapButtonAlone : MapButtonBelowRadar;
    hideButton->SetCaption(Folded() ? "+" : "−");
}

void RadarView::Refresh(Vec2 center, std::string distanceLine, bool mapOpens)
{
    mapButton->interactable = mapOpens;
    surface->center = center;
    surface->Redraw();
    distance->text = std::move(distanceLine);
}

} // namespace Zolvan
