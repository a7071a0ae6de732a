#pragma once

#include <boost/describe.hpp>
#include <cstdint>

namespace Zolvan {

/// Health points. Zero is unconscious; nobody dies.
struct HealthSnapshot {
    int32_t Current = 0;
    int32_t Maximum = 0; ///< At least 1 once the server has started the object.

    bool operator==(const HealthSnapshot&) const = default;
};
BOOST_DESCRIBE_STRUCT(HealthSnapshot, (), (Current, Maximum))

enum class PlayerLifeState : uint8_t { Alive, Unconscious };

} // namespace Zolvan
