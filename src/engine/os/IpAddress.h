#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

namespace Zolvan {

/// An IPv4 or IPv6 address literal.
struct IpAddress {
    bool isV4 = true;
    std::array<uint8_t, 16> bytes{}; ///< In network order; IPv4 uses the first four.

    static std::optional<IpAddress> Parse(const std::string& text);

    bool IsLoopback() const;
    /// In 10.0.0.0/8, 172.16.0.0/12 or 192.168.0.0/16.
    bool IsPrivateV4() const;
};

} // namespace Zolvan
