#pragma once

#include "game/shared/UiKit.h"

namespace Zolvan {

class CityMapSurface;
class CityNavigation;

/// The radar in the screen's right margin, with the buttons that open the map and fold it away.
class RadarView {
public:
    explicit RadarView(CityNavigation& owner);

    void SetShown(bool shown) { group->SetActive(shown); }
    bool Shown() const { return group->ActiveSelf(); }
    bool Folded() const { return !frame->Object().ActiveSelf(); }
    void ToggleFolded();

    UiRect& Frame() const { return *frame; }
    CityMapSurface& Surface() const { return *surface; }
    void Refresh(Vec2 center, std::string distanceLine, bool mapOpens);

private:
    Ref<SceneObject> group;
    Ref<UiRect> frame;
    Ref<CityMapSurface> surface;
    Ref<UiText> distance;
    Ref<UiButton> mapButton;
    Ref<UiButton> hideButton;
};

} // namespace Zolvan
