#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <string_view>

namespace Zolvan {

enum class DispatchKind : uint8_t { Fire, Medical, BankRobbery, ClubFight };

constexpr std::string_view ToString(DispatchKind kind)
{
    constexpr std::string_view Names[] = {"Fire", "Medical", "BankRobbery", "ClubFight"};
    return Names[static_cast<size_t>(kind)];
}

enum class DispatchPhase : uint8_t { Quiet, Responding, Assisting, Returning };

/// All that clients are told of a service call.
struct DispatchFrame {
    DispatchPhase phase = DispatchPhase::Quiet;
    float distance = 0;   ///< Metres along the route.
    float assistance = 0; ///< Seconds on site.
    int32_t serial = 0;   ///< Counts the calls.
};
BOOST_DESCRIBE_STRUCT(DispatchFrame, (), (phase, distance, assistance, serial))

} // namespace Zolvan
