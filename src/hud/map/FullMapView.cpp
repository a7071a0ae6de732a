/*
 * Builds the full-screen map once and afterwards updates it in place. Buttons and search rows pass
 * their clicks to the owning CityNavigation, which changes the state and calls Refresh; that
 * redraws the surface, decides afresh which names fit, and updates the footer. Labels are matched
 * to the atlas's places by index, so the places must keep their number and order while the view
 * lives. The handlers hold references to the owner and to this view, so neither may go away before
 * the buttons.
 */
#include "hud/map/FullMapView.h"

#include "hud/map/CityMapSurface.h"
#include "hud/map/CityNavigation.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr int SortingOrder = 150;
constexpr float ButtonFontSize = 18;
// The two zoom buttons use this factor and its inverse, so one undoes the other unless a limit
// cuts in.
constexpr float ZoomStep = 1.4f;
/// Beyond this span districts are named first and parkings not at all.
constexpr float OverviewMetres = 6000;
constexpr Vec2 LabelSize{210, 42};
constexpr Vec2 LabelOffset{0, -24};
/// The middle of a marker, which no name may cover, and what keeps two markers apart.
constexpr Vec2 MarkerCore{10, 10};
constexpr float MarkerGap = 5;
/// The player's arrow, less the margins around a name.
constexpr Vec2 ArrowCore{20, 10};
constexpr float ResultRowHeight = 50;

struct FooterButton {
    const char* caption;
    float x;
    float width;
    void (*action)(CityNavigation&);
};

// The x is a button's middle, counted from the footer's, and neighbours are 10 units apart: the
// first button spans -523 to -475 and the next starts at -465. The last ends at 523, which centers
// the row, so a changed width means moving the others.
constexpr FooterButton FooterButtons[] = {
    {"−", -499, 48, [](CityNavigation& map) { map.Zoom(ZoomStep); }},
    {"+", -441, 48, [](CityNavigation& map) { map.Zoom(1 / ZoomStep); }},
    {"Ко мне", -342, 130, [](CityNavigation& map) { map.CenterPlayer(); }},
    {"Весь город", -192, 150, [](CityNavigation& map) { map.FitCity(); }},
    {"Парковка рядом", -2, 210, [](CityNavigation& map) { map.SelectNearestParking(); }},
    {"Отслеживать", 213, 200, [](CityNavigation& map) { map.TrackSelection(); }},
    {"Убрать метку", 423, 200, [](CityNavigation& map) { map.ClearWaypoint(); }},
};

bool OverlapsAny(const Rect& box, const std::vector<Rect>& taken)
{
    return std::ranges::any_of(taken, [&](const Rect& other) { return other.Overlaps(box); });
}

} // namespace

using namespace UiKit;

FullMapView::FullMapView(CityNavigation& owner)
    : owner(owner), panel(Cover(owner, "FullMap").Object())
{
    Fill(panel, {0.015f, 0.028f, 0.043f, 0.98f});
    Canvas(panel, SortingOrder);
    UiRect& sheet = Cover(panel, "MapSheet");
    sheet.Span({0.045f, 0.06f}, {0.955f, 0.93f});
    Title(sheet, "ГОРОД 407 / КАРТА", {}, {}, 24)
        .Frame()
        .Place({150, -25}, {300, 45}, Anchor::TopLeft);
    Button(
        sheet, "Закрыть · M / Esc", {-125, -25}, {250, 46}, [&owner] { owner.Close(); },
        Anchor::TopRight, ButtonFontSize);

    UiRect& viewport =
        Card(sheet, "MapViewport", {}, {}, Anchor::Center, {0.06f, 0.1f, 0.12f}).Frame();
    viewport.Stretch();
    // This leaves 120 units below for the footer and 60 above for the title, the search box and
    // the close button.
    viewport.SetOffsets({0, 120}, {0, -60});
    surface = CityMapSurface::Build(viewport.Object(), "CityMap", owner, false);
    for (const CityMapPlace& place : owner.Places()) {
        placeLabels.push_back(Outlined(Label(surface, place.title, {}, LabelSize, 16)));
        placeLabels.back()->style.bold = place.IsDistrict();
    }

    BuildFooter(sheet);
    BuildSearch(sheet);
    // The view starts hidden, and CityNavigation::Open shows it.
    SetShown(false);
}

void FullMapView::EndSearch()
{
    search->Blur();
    SetActive(resultList, false);
}

void FullMapView::Refresh(std::string selectionLine)
{
    surface->Redraw();
    PlaceLabels();
    selection->text = std::move(selectionLine);
    // Without a selection TrackSelection would do nothing, so the button is disabled.
    track->interactable = owner.SelectionPosition().has_value();
}

void FullMapView::BuildFooter(UiRect& sheet)
{
    UiRect& footer = Box(sheet, "MapFooter", {0, 55}, {0, 110}, Anchor::BottomLeft);
    footer.anchorMax = Anchor::BottomRight;
    // The handlers keep a reference to the table's entry, which outlives this loop because the
    // table is static.
    for (const FooterButton& button : FooterButtons)
        Button(
            footer, button.caption, {button.x, 22}, {button.width, 44},
            [this, &button] { button.action(owner); }, Anchor::Center, ButtonFontSize);
    // The button is looked up by its caption, so the text here must change together with the one
    // in FooterButtons.
    track = footer.Object().Find("Отслеживать")->Get<UiButton>();
    Select(*track, true);
    selection = Label(footer, {}, {0, -30}, {1200, 40}, 17);
    Label(sheet,
          "Север ↑  •  Перетащите карту; масштаб: + / − или колесо мыши\n"
          "Карта построена по данным игры · Схема игрового мира",
          {0, -18}, {1100, 36}, 13, Anchor::Bottom)
        .color = UiTheme::Muted;
}

void FullMapView::BuildSearch(UiRect& sheet)
{
    search = InputField(sheet, "PlaceSearch", {65, -25}, {330, 44}, 18, 64,
                        "Место, район, парковка…", Anchor::Top);
    search->Changed.Subscribe(*search, [this](const std::string& query) { ShowResults(query); });

    resultList = Card(sheet, "SearchResults", {65, -52}, {330, 310}, Anchor::Top).Frame();
    // With the pivot at the top the list grows downwards from the search box when ShowResults
    // changes its height.
    resultList->pivot = Anchor::Top;
    for (size_t row = 0; row < SearchRows; ++row) {
        // The rows are made once and reused. A click reads the results of that moment, and rows
        // past their end are hidden, so at() is given a valid index.
        resultRows.push_back(Button(
            resultList, "SearchResult", {0, -29 - ResultRowHeight * row}, {318, 46},
            [this, row] { owner.SelectPlace(results.at(row)); }, Anchor::Top, ButtonFontSize));
        resultRows.back()->Caption().bestFitMinimum = 13;
    }
    SetActive(resultList, false);
}

void FullMapView::ShowResults(const std::string& query)
{
    results = owner.SearchPlaces(query);
    SetActive(resultList, !results.empty());
    // Three results give 3 * 50 + 8 = 158 units.
    resultList->size.y = ResultRowHeight * float(results.size()) + 8;
    for (size_t row = 0; row < SearchRows; ++row) {
        SetActive(resultRows[row], row < results.size());
        resultRows[row]->SetCaption(row < results.size() ? results[row].title : "");
    }
}

/// A name is left out where it would cover one placed before it, or be cut off at the map's edge.
/// The chosen place comes first, and only its name may cover the player's arrow. Local places come
/// last, and give way to markers as well.
void FullMapView::PlaceLabels()
{
    const auto places = owner.Places();
    const Rect view = surface->Frame().LocalRect();
    const bool overview = surface->span > OverviewMetres;
    const Rect arrow = Rect::Around(surface->Project(owner.PlayerPosition()), ArrowCore);
    const auto tryPlace = [&](const CityMapPlace& place, UiText& label) {
        const Vec2 at = surface->Project(place.position);
        const Rect marker = Rect::Around(at, MarkerCore);
        // The chosen place is exempt from the rules for local places, so it keeps its marker in
        // the overview and in a crowd.
        const bool local = place.local && !owner.IsSelected(place);
        if (local && (overview || OverlapsAny(marker, takenBoxes) ||
                      OverlapsAny(marker.Grown(MarkerGap), takenMarkers))) {
            // A place left out reserves no room, neither for a name nor for a marker. The list
            // points into the atlas's places and is rebuilt on each pass.
            surface->leftOut.push_back(&place);
            return false;
        }
        if (!view.Contains(at))
            return false;
        label.Frame().position = at + LabelOffset;
        // The box follows the width of the text, not of the label: a preferred width of 80 takes
        // 92 units, while 220 is capped at 210.
        const Rect box = Rect::Around(at + LabelOffset,
                                      {std::min(label.PreferredWidth() + 12, LabelSize.x), 38});
        const bool wanted = owner.IsSelected(place) || !(overview && place.IsParking());
        // Both corners must lie in the view, so a name that would be cut off is left out whole.
        const bool named = wanted && view.Contains(box.Min()) && view.Contains(box.Max()) &&
                           !OverlapsAny(box, takenBoxes) &&
                           (owner.IsSelected(place) || !box.Overlaps(arrow)) &&
                           !(local && OverlapsAny(box, takenMarkers));
        if (named)
            takenBoxes.push_back(box);
        // The marker counts even when the name does not fit, since local places coming later must
        // keep clear of it.
        takenMarkers.push_back(marker);
        return named;
    };
    const auto turnOf = [&](const CityMapPlace& place) {
        if (owner.IsSelected(place))
            return 0;
        // In the overview districts go before the other places; closer in they share a turn with
        // them, and the order of the atlas decides.
        return place.local ? 3 : (overview && place.IsDistrict() ? 1 : 2);
    };

    takenBoxes.clear();
    takenMarkers.clear();
    surface->leftOut.clear();
    // A place has exactly one turn, so each label is set once per pass. Boxes taken in earlier
    // turns are already in the list, and that gives the earlier places their priority.
    for (const int turn : {0, 1, 2, 3})
        for (size_t index = 0; index < placeLabels.size(); ++index)
            if (turn == turnOf(places[index]))
                SetActive(placeLabels[index], tryPlace(places[index], *placeLabels[index]));
}

} // namespace Zolvan
