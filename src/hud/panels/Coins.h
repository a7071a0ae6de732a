#pragma once

#include "engine/core/Text.h"
#include "game/shared/Money.h"

namespace Zolvan {

/// Whole roubles with their digits grouped: "12 500".
inline std::string Coins(int64_t kopeks)
{
    return Text::Grouped(Money::Rubles(kopeks));
}

} // namespace Zolvan
