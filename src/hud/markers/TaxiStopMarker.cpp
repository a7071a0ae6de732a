#include "hud/markers/TaxiStopMarker.h"

#include "engine/render/WorldText.h"
#include "game/economy/taxi/NetworkTaxiJob.h"
#include "game/session/player/NetworkPlayer.h"

#include <fmt/format.h>

#include <iterator>

namespace Zolvan {

void TaxiStopMarker::Initialize(NetworkPlayer& owner)
{
    CreateVisual(owner, "TaxiBeacon");
    AddSignal(AddRing({1, 0.8f, 0.2f, 1}, 4, 0.2f, 0.16f), 2.2f, 0.1f);
    AddLabel("TaxiLabel", 3, 0.12f).color = {1, 0.93f, 0.7f, 1};
    AddLabelPlate();
}

std::optional<Vec3> TaxiStopMarker::Goal(const NetworkPlayer& owner, std::string& caption) const
{
    const NetworkTaxiJob& taxi = owner.Require<NetworkTaxiJob>();
    if (!taxi.Active() || owner.ModalOpen())
        return std::nullopt;

    // Sized to be read from down the street, the label would fill the view of a car at the stop.
    constexpr float NearestLabelMetres = 7;
    const float metres = Distance(owner.Position(), taxi.Destination());
    if (metres > NearestLabelMetres)
        fmt::format_to(std::back_inserter(caption), "{}\n{} м", taxi.DestinationName(),
                       Math::CeilToInt(metres));
    return taxi.Destination();
}

} // namespace Zolvan
