#pragma once

#include <chrono>
#include <cstdint>
#include <functional>

namespace Zolvan::Backend {

/// Gives the present in Unix seconds. Called from any thread.
using UnixClock = std::function<int64_t()>;

inline int64_t SystemTime()
{
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(sinceEpoch).count();
}

} // namespace Zolvan::Backend
