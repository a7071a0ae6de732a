#pragma once

#include "engine/ui/UiGraphic.h"

namespace Zolvan {

class CityMapSurface;
class CityNavigation;

/// The route, places, people, target and player's arrow over a map surface.
class CityMapMarkers final : public UiGraphic {
public:
    Ref<CityNavigation> owner;
    Ref<CityMapSurface> surface;

    /// Pulls an offset outside the rectangle of `halfSize` onto its edge, along the same bearing.
    static Vec2 ClampBearing(Vec2 offset, Vec2 halfSize);

private:
    void BuildMesh(UiMesh& mesh, const Rect& rect) override;
};

} // namespace Zolvan
