/*
 * Turns address text into network-order bytes with inet_pton and tests those bytes for loopback
 * and private ranges.
 */
#include "engine/os/IpAddress.h"

#include <arpa/inet.h>

namespace Zolvan {

std::optional<IpAddress> IpAddress::Parse(const std::string& text)
{
    IpAddress address;
    // An IPv6 literal has a colon and an IPv4 one cannot, so this picks the family.
    address.isV4 = text.find(':') == std::string::npos;
    if (inet_pton(address.isV4 ? AF_INET : AF_INET6, text.c_str(), address.bytes.data()) != 1)
        return std::nullopt;
    return address;
}

bool IpAddress::IsLoopback() const
{
    constexpr std::array<uint8_t, 16> LoopbackV6{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1};
    return isV4 ? bytes[0] == 127 : bytes == LoopbackV6;
}

bool IpAddress::IsPrivateV4() const
{
    // The mask drops the low four bits: 31 & 0xF0 is 16, so 172.31 passes; 32 & 0xF0 is 32, so
    // 172.32 does not.
    return isV4 && (bytes[0] == 10 || (bytes[0] == 172 && (bytes[1] & 0xF0) == 16) ||
                    (bytes[0] == 192 && bytes[1] == 168));
}

} // namespace Zolvan
