#pragma once

#include "hud/cards/PassengerCard.h"

namespace Zolvan {

class MetroLine;

/// Shown at a station's portals, on its platform, at a train's open door, and on board.
class MetroCard final : public PassengerCard {
public:
    explicit MetroCard(CompactCityHud& hud);

private:
    std::optional<Offer> CurrentOffer() override;
    Offer Riding(const MetroLine& line);
    std::optional<Offer> AtDoor(const MetroLine& line);
    std::optional<Offer> AtPortal(const MetroLine& line);
    std::optional<Offer> OnPlatform(const MetroLine& line) const;
};

} // namespace Zolvan
