#pragma once

#include "game/economy/lifestyle/CityVenue.h"

#include <vector>

namespace Zolvan {

/// A venue's number is its index plus 1; number 0 is the street.
struct CityVenueCatalog {
    std::vector<CityVenue> venues;
};

} // namespace Zolvan
