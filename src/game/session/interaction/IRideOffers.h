#pragma once

namespace Zolvan {

/// Implemented by what offers the player a ride. While it does, E takes the ride.
class IRideOffers {
public:
    virtual bool OffersRide() const = 0;

protected:
    ~IRideOffers() = default;
};

} // namespace Zolvan
