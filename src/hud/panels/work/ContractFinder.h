#pragma once

#include "engine/core/Vec3.h"

#include <cstdint>
#include <vector>

namespace Zolvan {

enum class ContractSort : uint8_t { Nearest, Shortest, HighestPay };

/// Picks and orders the city contracts for a player. Distances are metres on the ground plan.
namespace ContractFinder {

float Distance(Vec3 a, Vec3 b);
/// To the contract's pickup.
float Approach(int id, Vec3 origin);
/// To the pickup and on to the destination.
float Trip(int id, Vec3 origin);

bool Suitable(int id, bool driving, bool bandit);

/// Contract ids of that kind, or of all when it is negative. Ties go to the lower id.
std::vector<int> Select(Vec3 origin, int kind, ContractSort sort, bool suitableOnly, bool driving,
                        bool bandit);

} // namespace ContractFinder

} // namespace Zolvan
