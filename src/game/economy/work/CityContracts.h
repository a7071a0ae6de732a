#pragma once

#include "game/economy/work/CityContract.h"

namespace Zolvan::CityContracts {

/// The account service must know of as many: `CityJobs` in its WorkExchange.cpp.
constexpr int Count = 12;

constexpr bool Valid(int id)
{
    return id >= 0 && id < Count;
}

/// Throws `std::out_of_range` for an id that is not valid.
const CityContract& Get(int id);

} // namespace Zolvan::CityContracts
