/*
 * Outcome codes that the courier job sends to its owner.
 */
#pragma once

#include <cstdint>

namespace Zolvan {

enum class CourierNotice : uint8_t {
    None,
    Started,
    NoSpace,
    Issued,
    Completed,
    Cancelled,
    InvalidAction,
    BalanceLimit,
};

} // namespace Zolvan
