#pragma once

#include "engine/core/Vec3.h"

#include <array>
#include <cstdint>
#include <string_view>

namespace Zolvan::TaxiRoutes {

constexpr int BoardingRubles = 200;
constexpr int RublesPerMetre = 2;

constexpr int StopCount = 3;
constexpr std::array<Vec3, StopCount> Stops{{{21, 0, -150}, {3, 0, -225}, {3, 0, -315}}};
constexpr std::array<std::string_view, StopCount> StopNames = {
    "Стоянка у южного въезда", "Магазины южной улицы", "Жилой квартал"};

/// The first of equally near ones.
int NearestStop(Vec3 position);
/// Rides alternate between the two other stops.
int NextStop(int from, int paidRides);
/// Kopeks.
int64_t Fare(int from, int to);

} // namespace Zolvan::TaxiRoutes
