#pragma once

#include "hud/cards/PassengerCard.h"

namespace Zolvan {

class CityBusTraffic;

/// Shown at the open door of a city bus, and on board.
class BusCard final : public PassengerCard {
public:
    explicit BusCard(CompactCityHud& hud);

private:
    std::optional<Offer> CurrentOffer() override;
    Offer Riding(const CityBusTraffic& traffic);
    Offer Boarding(int bus);
    /// From 1; 0 when no open door is within reach.
    int NearbyBus(const CityBusTraffic& traffic) const;
};

} // namespace Zolvan
