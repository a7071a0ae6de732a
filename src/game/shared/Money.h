#pragma once

#include "engine/core/Text.h"

#include <cstdint>

/// Money is a signed count of kopeks. A sum that would pass the cap is refused, never clamped.
namespace Zolvan::Money {

constexpr int64_t KopeksPerRuble = 100;
constexpr int64_t MaximumBalance = 9'000'000'000'000'000;

constexpr int64_t Rubles(int64_t kopeks)
{
    return kopeks / KopeksPerRuble;
}

/// Whole roubles as a sentence or a caption names them: "1 500".
inline std::string Spelled(int64_t kopeks)
{
    return Text::Grouped(Rubles(kopeks), " ");
}

constexpr bool CanSpend(int64_t balance, int64_t amount)
{
    return amount > 0 && amount <= balance;
}

constexpr bool CanCredit(int64_t balance, int64_t amount)
{
    return amount > 0 && amount <= MaximumBalance - balance;
}

} // namespace Zolvan::Money
