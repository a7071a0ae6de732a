#pragma once

#include <boost/describe.hpp>
#include <cstdint>

namespace Zolvan {

/// The server's clock and the last weather it heard of. Times are Unix times; 0 means none.
struct RealWeatherSnapshot {
    int64_t utcMs = 0;
    /// When the weather was observed.
    int64_t weatherUnix = 0;
    int64_t sunrise = 0;
    int64_t sunset = 0;
    /// The network clock at `utcMs`.
    double serverTime = 0;
    /// Degrees Celsius.
    float temperature = 0;
    /// 0..1.
    float cloud = 0;
    /// Metres.
    float snowDepth = 0;
    /// A WMO weather code.
    int32_t code = 0;
    bool available = false;
};
BOOST_DESCRIBE_STRUCT(RealWeatherSnapshot, (),
                      (utcMs, weatherUnix, sunrise, sunset, serverTime, temperature, cloud,
                       snowDepth, code, available))

} // namespace Zolvan
