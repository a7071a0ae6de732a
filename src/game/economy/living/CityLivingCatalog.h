#pragma once

#include "engine/core/Vec3.h"

#include <string>
#include <vector>

namespace Zolvan {

struct LivingPlace {
    std::string title;
    Vec3 point;
};

/// Where a player banks, and where the zoo keeper's assistant works.
struct CityLivingCatalog {
    std::vector<LivingPlace> banks;
    Vec3 zooEntrance;
    std::vector<LivingPlace> care; ///< In the order of the shift.
};

} // namespace Zolvan
