#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Zolvan {

/// A 128-bit identifier. Records and messages carry it as text.
struct Guid {
    std::array<uint8_t, 16> bytes{};

    /// Random (version 4), from the system's entropy.
    static Guid New();
    /// Accepts both text forms below, in either case, and nothing else.
    static std::optional<Guid> Parse(std::string_view text);
    static bool IsValid(std::string_view text) { return Parse(text).has_value(); }

    /// Lower-case digits grouped 8-4-4-4-12 by dashes.
    std::string ToString() const;
    /// 32 lower-case digits.
    std::string ToCompactString() const;

    auto operator<=>(const Guid&) const = default;
};

} // namespace Zolvan
