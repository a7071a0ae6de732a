/*
 * Packs numbers bit by bit, each from its highest bit down, into bytes that fill from their lowest
 * bit up; the reader walks the same way.
 */
#include "engine/net/internal/BitStream.h"

namespace Zolvan {

void BitWriter::Bits(uint64_t value, int count)
{
    for (int bit = count - 1; bit >= 0; --bit, ++written) {
        if (written % 8 == 0)
            bytes.push_back(0);
        bytes.back() |= (value >> bit & 1) << written % 8;
    }
}

void BitWriter::Unsigned(uint32_t value, int usual)
{
    // With a `usual` of 3, 5 becomes 13, written 1101, and 20 becomes 28, written 11100 behind one
    // zero.
    const uint64_t code = value + (uint64_t{1} << usual);
    const int width = static_cast<int>(std::bit_width(code));
    Bits(0, width - 1 - usual);
    Bits(code, width);
}

void BitWriter::Signed(int32_t value, int usual)
{
    Unsigned(static_cast<uint32_t>(value) << 1 ^ static_cast<uint32_t>(value >> 31), usual);
}

void BitWriter::Clear()
{
    bytes.clear();
    written = 0;
}

uint64_t BitReader::Bits(int count)
{
    // Checked for the whole number beforehand, so a failed read moves nothing and gives 0.
    failed |= read + count > bytes.size() * 8;
    uint64_t value = 0;
    for (; count > 0 && !failed; --count, ++read)
        value = value << 1 | (bytes[read / 8] >> read % 8 & 1);
    return value;
}

uint32_t BitReader::Unsigned(int usual)
{
    int width = usual;
    // Each zero ahead of the leading one widens the number by a bit.
    while (!Flag() && !failed)
        failed = ++width > 32;
    if (failed)
        return 0;
    return static_cast<uint32_t>((uint64_t{1} << width | Bits(width)) - (uint64_t{1} << usual));
}

int32_t BitReader::Signed(int usual)
{
    const uint32_t zigzag = Unsigned(usual);
    return static_cast<int32_t>(zigzag >> 1 ^ -(zigzag & 1));
}

} // namespace Zolvan
