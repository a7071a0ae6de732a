/*
 * The kind decides which step of an order a point accepts.
 */
#pragma once

#include <cstdint>

namespace Zolvan {

enum class CourierPointKind : uint8_t { Terminal, Pickup, Delivery };

} // namespace Zolvan
