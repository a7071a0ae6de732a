#pragma once

#include "engine/core/Rect.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Zolvan {

class Texture;

struct CityMapPlace {
    std::string title;
    Vec2 position;         ///< World x and z.
    std::string parkingId; ///< Empty for an ordinary place.
    bool local = false;    ///< Marked on the full map only where there is room.
    std::string alias;     ///< Another name that the search knows.

    bool IsParking() const { return !parkingId.empty(); }
    bool IsDistrict() const { return title.ends_with(" район"); }
};

/// The city's map. Rectangles are in metres of world x and z; pictures have south at the bottom.
struct CityMapAtlas {
    static constexpr const char* Path = "CityMapAtlas";

    std::shared_ptr<Texture> texture;       ///< Covers `worldBounds` exactly.
    std::shared_ptr<Texture> detailTexture; ///< Optional; covers `detailBounds` exactly.
    Rect detailBounds;
    Rect worldBounds;
    /// Metres to a pixel of the two pictures.
    float worldGrain = 0;
    float detailGrain = 0;
    /// Optional. Makes the picture of a square area, that many pixels wide, which is not painted
    /// until it is first drawn.
    std::function<std::shared_ptr<Texture>(const Rect& area, int pixels)> tilePicture;
    std::vector<CityMapPlace> places;
};

} // namespace Zolvan
