#pragma once

#include "engine/core/Vec3.h"

#include <string>

namespace Zolvan {

/// One of the fixed jobs in the streets round the coffee point.
struct CityContract {
    std::string title;
    std::string contact;
    std::string story;
    std::string pickupStep;
    std::string deliveryStep;
    Vec3 pickup;
    Vec3 destination;

    std::string Brief() const { return contact + "\n" + story; }
};

} // namespace Zolvan
