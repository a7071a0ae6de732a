#pragma once

#include "engine/core/Vec3.h"
#include "game/economy/work/WorkContract.h"

#include <string>
#include <string_view>

/// What a city contract's id, which is also a work contract's `job`, stands for.
namespace Zolvan::WorkRoutes {

constexpr int Courier = 0;
constexpr int Cargo = 1;
constexpr int Technician = 2;
constexpr int Raid = 3;
constexpr int KindCount = 4;

/// Kopeks of raw material that an employer pays on top of the reward.
constexpr int64_t SupplyCost = 30'000;

/// What the exchange tells a worker who stands at the destination without having come the way.
constexpr std::string_view RouteNotTravelled =
    "Пройдите маршрут. Мгновенный перенос не засчитывается; после входа при необходимости "
    "повторите путь.";

/// One of the kinds above; -1 for an unknown id.
int Kind(int id);
std::string_view Title(int id);
/// Kopeks; 0 for an unknown id.
int64_t Wage(int id);
Vec3 Pickup(int id);
Vec3 Destination(int id);
/// What the exchange tells a player who is not free to work on it.
std::string_view Refusal(int id);

/// Null stands for no contract.
std::string Name(const WorkContract* contract);
const std::string& Step(const WorkContract* contract);
std::string Brief(const WorkContract& contract);

} // namespace Zolvan::WorkRoutes
