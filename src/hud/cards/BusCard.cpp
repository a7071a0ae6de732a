/*
 * Works out afresh what the passenger card should say and do, from the bus traffic and the
 * player's state. A passenger gets the ride and the request to get off; anyone else gets the
 * nearest bus with open doors, if boarding is possible. Bus numbers start from 1 and the traffic's
 * indices from 0, so the code converts between them.
 */
#include "hud/cards/BusCard.h"

#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/rides/PlayerRides.h"

namespace Zolvan {

BusCard::BusCard(CompactCityHud& hud)
    : PassengerCard(hud, {"BusPassengerPanel",
                          "Сесть в автобус",
                          42,
                          {570, 140},
                          21,
                          {0.08f, 0.035f, 0.035f, 0.94f}})
{
}

std::optional<PassengerCard::Offer> BusCard::CurrentOffer()
{
    const auto traffic = CityBusTraffic::Active();
    if (!traffic)
        return std::nullopt;
    // Comes before the boarding checks, so that a passenger keeps the card even when those would
    // fail.
    if (Player().InBus())
        return Riding(*traffic);
    if (!Player().CanUseActions() || !Own<PlayerRides>()->CanBoard())
        return std::nullopt;
    const int bus = NearbyBus(*traffic);
    return bus > 0 ? std::optional(Boarding(bus)) : std::nullopt;
}

int BusCard::NearbyBus(const CityBusTraffic& traffic) const
{
    int nearest = 0;
    // Starting from the reach makes one comparison do both jobs: a bus must be within reach and
    // nearer than the best so far. Of two equally near buses the first stays.
    float nearestDistance = PlayerRides::DoorReach;
    for (int index = 0; index < int(traffic.buses.size()); ++index) {
        const BusPose pose = traffic.Evaluate(CityBusTraffic::SharedTime(), index);
        const float distance = Distance(Chest(), pose.ToWorld(CityBusVisual::BoardingOffset));
        // A bus with closed doors leaves the best distance alone, so a farther one with open doors
        // can still be chosen.
        if (distance < nearestDistance && CityBusTraffic::BoardingOpen(pose)) {
            nearest = index + 1;
            nearestDistance = distance;
        }
    }
    return nearest;
}

PassengerCard::Offer BusCard::Riding(const CityBusTraffic& traffic)
{
    const BusPose pose = traffic.Evaluate(CityBusTraffic::SharedTime(), Player().BusNumber() - 1);
    // Wraps after the last stop: with 6 stops, index 5 leads to 0, which is shown as stop 1.
    const int nextStop = (pose.stop + 1) % int(traffic.stopIndices.size());
    std::string text = fmt::format("АВТОБУС 407 · место {}/{}\n", Player().BusSeatIndex() + 1,
                                   CityBusVisual::Capacity);
    text += CityBusTraffic::BoardingOpen(pose)
                ? fmt::format("Остановка {} · двери открыты", pose.stop + 1)
                : fmt::format("Следующая остановка {} · {} км/ч", nextStop + 1,
                              Math::RoundToInt(pose.speed * 3.6f));
    if (Player().BusExitRequested())
        return {text, "Выход запрошен · ждём остановку"};
    return {text, "Выйти на остановке · E", [this] { Player().RequestBusExit(); }};
}

PassengerCard::Offer BusCard::Boarding(int bus)
{
    const int freeSeats = CityBusVisual::Capacity - NetworkPlayer::BusOccupants(bus);
    const std::string text = fmt::format(
        "АВТОБУС 407 · городской маршрут\nБесплатно в альфе · свободно мест: {}", freeSeats);
    // The offer carries no action, only the reason.
    if (freeSeats <= 0)
        return {text, "Все места заняты"};
    // Keeps the bus number, so a tap asks for the bus this text described.
    return {text, "Сесть пассажиром · E", [this, bus] { Player().RequestBus(bus); }};
}

} // namespace Zolvan
