#pragma once

#include "hud/HudElement.h"

namespace Zolvan {

struct CityVenue;
enum class VenueKind : uint8_t;

/// Shows the way to the nearest place of a kind on the map; nothing happens when there is none.
class PlaceRouter final : public HudElement {
public:
    explicit PlaceRouter(CompactCityHud& hud) : HudElement(hud) {}

    /// By its street door; null when the city has none.
    const CityVenue* NearestVenue(VenueKind kind) const;

    void TrackVenue(VenueKind kind);
    void TrackFootball();

private:
    void Track(Vec3 point, std::string title);

    Ref<SceneObject> target;
};

} // namespace Zolvan
