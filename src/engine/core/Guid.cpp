/*
 * Makes random identifiers and converts them to and from text. Parse reduces the dashed form to 32
 * digits and then reads both forms alike, while ToString adds dashes to the compact form.
 */
#include "engine/core/Guid.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <charconv>
#include <system_error>
#include <unistd.h>

namespace Zolvan {
namespace {

constexpr size_t DigitCount = 32;
constexpr std::array<size_t, 4> DashPositions{8, 13, 18, 23};

} // namespace

Guid Guid::New()
{
    // No generator object: preferences are saved, under a draft's GUID, as statics are destroyed.
    Guid guid;
    if (getentropy(guid.bytes.data(), guid.bytes.size()) != 0)
        throw std::system_error(errno, std::generic_category(), "no entropy");
    // The high four bits hold the version and the top two bits of byte 8 the variant: 0xAB becomes
    // 0x4B here, and 0xFF becomes 0xBF below.
    guid.bytes[6] = (guid.bytes[6] & 0x0F) | 0x40;
    guid.bytes[8] = (guid.bytes[8] & 0x3F) | 0x80;
    return guid;
}

std::optional<Guid> Guid::Parse(std::string_view text)
{
    std::string digits(text);
    if (text.size() == DigitCount + DashPositions.size()) {
        // Going from the back keeps the earlier positions valid. A missing dash leaves more than
        // 32 characters, which the size check rejects.
        for (auto dash = DashPositions.rbegin(); dash != DashPositions.rend(); ++dash) {
            if (digits[*dash] == '-')
                digits.erase(*dash, 1);
        }
    }
    if (digits.size() != DigitCount)
        return std::nullopt;

    Guid guid;
    const char* pair = digits.data();
    for (uint8_t& byte : guid.bytes) {
        // A pair such as "4g" stops after one digit, so the end pointer shows that it is not a
        // full byte.
        if (std::from_chars(pair, pair + 2, byte, 16).ptr != pair + 2)
            return std::nullopt;
        pair += 2;
    }
    return guid;
}

std::string Guid::ToString() const
{
    std::string text = ToCompactString();
    for (const size_t dash : DashPositions)
        text.insert(dash, 1, '-');
    return text;
}

std::string Guid::ToCompactString() const
{
    return fmt::format("{:02x}", fmt::join(bytes, ""));
}

} // namespace Zolvan
