#pragma once

#include <cstdint>

namespace Zolvan {

/// The numbers in the bank actions are roubles.
enum class LivingAction : uint8_t {
    Deposit100,
    Deposit1000,
    Deposit10000,
    Withdraw100,
    Withdraw1000,
    Withdraw10000,
    ClaimGoal,
    StartZoo,
    CareZoo,
    CancelZoo,
};

} // namespace Zolvan
