/*
 * Names the requests to a coffee point; Upgrade must stay last, because HandleAction refuses
 * greater values.
 */
#pragma once

#include <cstdint>

namespace Zolvan {

enum class BusinessAction : uint8_t { Buy, Supply, Deliver, Collect, Upgrade };

} // namespace Zolvan
