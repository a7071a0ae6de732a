/*
 * Chooses what the passenger card says about the metro from where the player is: on board, at an
 * open door, at a portal or on a platform. The first case that fits wins, and the base class asks
 * again on its updates while the player is free and alive. Trains are evaluated at the line's
 * shared time, so nothing is kept here between calls. An offer with a callback sends a request
 * through the player; one without it only informs.
 */
#include "hud/cards/MetroCard.h"

#include "engine/core/Bounds.h"
#include "engine/core/Text.h"
#include "game/population/transit/MetroLine.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/rides/PlayerRides.h"

namespace Zolvan {
namespace {

// In the station's own frame, with its centre at zero: 10.4 across, 6 high and 100 long.
constexpr Bounds Platform{{-5.2, -3, -50}, {5.2, 3, 50}};
constexpr float AtPlatformSeconds = 2;

// An open train is named by the station it stands at, a closed one by the station it goes to next.
std::string TrainCaption(const MetroLine& line, const MetroPose& pose)
{
    return "МЕТРО · ЦЕНТРАЛЬНАЯ ЛИНИЯ\n" +
           (pose.Open() ? line.stations[pose.station].title + " · двери открыты"
                        : "Следующая: " + line.stations[pose.next].title);
}

} // namespace

MetroCard::MetroCard(CompactCityHud& hud)
    : PassengerCard(
          hud, {"MetroPassengerPanel", "Метро", 41, {620, 150}, 20, {0.025f, 0.1f, 0.075f, 0.97f}})
{
}

std::optional<PassengerCard::Offer> MetroCard::CurrentOffer()
{
    const auto line = MetroLine::Active();
    if (!line)
        return std::nullopt;
    // Being on board is settled before the check for usable actions, so the ride card does not
    // depend on it.
    if (Player().InMetroRide())
        return Riding(*line);
    if (!Player().CanUseActions())
        return std::nullopt;
    // Doors and portals need the right to board. The platform card below does not, since it has no
    // action.
    if (Own<PlayerRides>()->CanBoard()) {
        if (auto offer = AtDoor(*line))
            return offer;
        if (auto offer = AtPortal(*line))
            return offer;
    }
    return OnPlatform(*line);
}

PassengerCard::Offer MetroCard::Riding(const MetroLine& line)
{
    // The player's train number counts from one, as AtDoor sends it, while Evaluate counts from
    // zero.
    const std::string text =
        TrainCaption(line, line.Evaluate(MetroLine::SharedTime(), Player().MetroTrain() - 1));
    if (Player().MetroExitRequested())
        return {text, "Выход заказан · ждём станцию"};
    return {text, "Выйти на станции · E", [this] { Player().RequestMetroExit(); }};
}

std::optional<PassengerCard::Offer> MetroCard::AtDoor(const MetroLine& line)
{
    for (int train = 0; train < int(line.trains.size()); ++train) {
        const MetroPose pose = line.Evaluate(MetroLine::SharedTime(), train);
        // The reach is measured from the chest to the door point, and a closed train is passed
        // over.
        if (pose.Open() &&
            Distance(Chest(), MetroLine::DoorPoint(pose, train)) < PlayerRides::DoorReach)
            return Offer{TrainCaption(line, pose), "Сесть в поезд · бесплатно · E",
                         [this, train] { Player().RequestMetro(train + 1); }};
    }
    return std::nullopt;
}

/// Portals lie much farther apart than their reach, so the first one found is the nearest.
std::optional<PassengerCard::Offer> MetroCard::AtPortal(const MetroLine& line)
{
    for (int index = 0; index < int(line.stations.size()); ++index) {
        const MetroStation& station = line.stations[index];
        const bool entering =
            Distance(Player().Position(), station.entrance) < PlayerRides::PortalReach;
        // Within reach of both portals, the entrance wins, because `entering` is already true.
        if (entering ||
            Distance(Player().Position(), station.ExitPortal()) < PlayerRides::PortalReach)
            return Offer{"МЕТРО · " + Text::Upper(station.title) +
                             "\n11 станций · Авиастроительная — Дубравная",
                         entering ? "Спуститься на платформу · E" : "Выйти в город · E",
                         [this, index, entering] { Player().RequestMetroPortal(index, entering); }};
    }
    return std::nullopt;
}

std::optional<PassengerCard::Offer> MetroCard::OnPlatform(const MetroLine& line) const
{
    for (int index = 0; index < int(line.stations.size()); ++index) {
        const MetroStation& station = line.stations[index];
        // Moving the player into the station's frame lets one box serve stations of any rotation.
        if (!Platform.Contains(Pose{station.center, station.rotation}.ToLocal(Player().Position())))
            continue;
        const std::array arrivals = {line.Arrival(MetroLine::SharedTime(), index, 0),
                                     line.Arrival(MetroLine::SharedTime(), index, 1)};
        // The sooner train is shown, and a tie goes to index 0, which the caption calls track 1.
        const int train = arrivals[0].seconds <= arrivals[1].seconds ? 0 : 1;
        const auto [seconds, nextStation] = arrivals[train];
        // Minutes round up: 1.5 s reads as a train at the platform, 45 s as 1 minute and 61 s as
        // 2.
        const std::string when = seconds < AtPlatformSeconds
                                     ? "поезд на платформе"
                                     : fmt::format("{} мин", Math::CeilToInt(seconds / 60));
        return Offer{fmt::format("{} · путь {}\nК станции «{}» · {}", station.title, train + 1,
                                 line.stations[nextStation].title, when),
                     "Посадка у двери среднего вагона"};
    }
    return std::nullopt;
}

} // namespace Zolvan
