#pragma once

#include "content/city/site/Site.h"

#include <span>

namespace Zolvan {

/// A marked pad on which a vehicle waits. It has that vehicle's id, position and heading.
struct ParkingSite {
    const char* id;
    const char* title;
    Spot spot;
};

std::span<const ParkingSite> ParkingSites();

void BuildParkingSites(Site& site);

} // namespace Zolvan
