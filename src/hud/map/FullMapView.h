#pragma once

#include "game/shared/UiKit.h"
#include "hud/map/CityMapAtlas.h"

namespace Zolvan {

class CityMapSurface;
class CityNavigation;

/// The full-screen map: its picture, place names, search box and buttons.
class FullMapView {
public:
    static constexpr size_t SearchRows = 6;

    explicit FullMapView(CityNavigation& owner);

    void SetShown(bool shown) { panel->SetActive(shown); }
    bool Shown() const { return panel->ActiveSelf(); }

    CityMapSurface& Surface() const { return *surface; }
    UiInputField& Search() const { return *search; }
    /// Hides the results and gives the keyboard back.
    void EndSearch();
    void Refresh(std::string selectionLine);

private:
    void BuildFooter(UiRect& sheet);
    void BuildSearch(UiRect& sheet);
    void ShowResults(const std::string& query);
    void PlaceLabels();

    CityNavigation& owner;
    Ref<SceneObject> panel;
    Ref<CityMapSurface> surface;
    std::vector<Ref<UiText>> placeLabels; ///< In the order of the atlas.
    std::vector<Rect> takenBoxes;
    std::vector<Rect> takenMarkers;
    Ref<UiText> selection;
    Ref<UiButton> track;
    Ref<UiInputField> search;
    Ref<UiRect> resultList;
    std::vector<Ref<UiButton>> resultRows;
    std::vector<CityMapPlace> results;
};

} // namespace Zolvan
