/*
 * Appends numbers and texts to the buffer in the forms that `WireReader` takes apart, low byte
 * first.
 */
#include "engine/net/WireWriter.h"

#include <bit>

namespace Zolvan {

void WireWriter::Fixed16(uint16_t value)
{
    Byte(static_cast<uint8_t>(value));
    Byte(static_cast<uint8_t>(value >> 8));
}

void WireWriter::Fixed32(uint32_t value)
{
    Fixed16(static_cast<uint16_t>(value));
    Fixed16(static_cast<uint16_t>(value >> 16));
}

void WireWriter::Unsigned(uint64_t value)
{
    // The top bit says that another group follows: 300 becomes AC 02.
    for (; value >= 0x80; value >>= 7)
        Byte(static_cast<uint8_t>(value | 0x80));
    Byte(static_cast<uint8_t>(value));
}

void WireWriter::Signed(int64_t value)
{
    // The shift by 63 gives all ones for a negative value, so -1 becomes 1 and 1 becomes 2.
    Unsigned((static_cast<uint64_t>(value) << 1) ^ static_cast<uint64_t>(value >> 63));
}

void WireWriter::Float(float value)
{
    Fixed32(std::bit_cast<uint32_t>(value));
}

void WireWriter::Double(double value)
{
    const auto bits = std::bit_cast<uint64_t>(value);
    Fixed32(static_cast<uint32_t>(bits));
    Fixed32(static_cast<uint32_t>(bits >> 32));
}

void WireWriter::Text(std::string_view text)
{
    // Signed, because `WireReader::Count` keeps -1 for an absent text.
    Signed(static_cast<int64_t>(text.size()));
    bytes.insert(bytes.end(), text.begin(), text.end());
}

void WireWriter::Block(ByteSpan data)
{
    Unsigned(data.size());
    Raw(data);
}

} // namespace Zolvan
