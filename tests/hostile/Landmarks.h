#pragma once

#include "game/economy/lifestyle/CityVenue.h"

#include <vector>

namespace Zolvan::Hostile {

/// The places where the server lets a player do something.
std::vector<Vec3> FindLandmarks();

/// Doors are numbered through the buses and then the trains.
constexpr int BusDoors = 9;
constexpr int TrainDoors = 2;
/// Where that door is at this moment.
Vec3 DoorPosition(int door);

const std::vector<CityVenue>& Venues();
/// Indices into `Venues`.
std::vector<int> OneVenueOfEachKind();

} // namespace Zolvan::Hostile
