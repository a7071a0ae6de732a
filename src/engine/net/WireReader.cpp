/*
 * Takes fixed-size numbers, base-128 integers and counted texts off the front of `rest`. The reads
 * all come down to `Raw`, which checks the length. `Fail` also empties `rest`, so a later read of
 * one byte or more fails as well.
 */
#include "engine/net/WireReader.h"

#include <bit>
#include <utility>

namespace Zolvan {

uint8_t WireReader::Byte()
{
    const ByteSpan byte = Raw(1);
    return byte.empty() ? 0 : byte[0];
}

uint16_t WireReader::Fixed16()
{
    // A statement of its own, because the operands of `|` are evaluated in no fixed order and the
    // low byte must be read first.
    const unsigned low = Byte();
    return static_cast<uint16_t>(low | Byte() << 8);
}

uint32_t WireReader::Fixed32()
{
    const uint32_t low = Fixed16();
    return low | uint32_t{Fixed16()} << 16;
}

uint64_t WireReader::Unsigned()
{
    uint64_t value = 0;
    // Ten groups at most. The bytes AC 02 give 0x2C, then 2 << 7, together 300.
    for (int shift = 0; shift < 64; shift += 7) {
        const uint8_t group = Byte();
        value |= uint64_t{group & 0x7Fu} << shift;
        if (group < 0x80)
            return failed ? 0 : value;
    }
    Fail();
    return 0;
}

int64_t WireReader::Signed()
{
    const uint64_t zigzag = Unsigned();
    // Undoes the zigzag: 0, 1, 2, 3 become 0, -1, 1, -2.
    return static_cast<int64_t>((zigzag >> 1) ^ (0 - (zigzag & 1)));
}

uint32_t WireReader::Unsigned32()
{
    const uint64_t value = Unsigned();
    if (!std::in_range<uint32_t>(value))
        Fail();
    return failed ? 0 : static_cast<uint32_t>(value);
}

int32_t WireReader::Signed32()
{
    const int64_t value = Signed();
    if (!std::in_range<int32_t>(value))
        Fail();
    return failed ? 0 : static_cast<int32_t>(value);
}

float WireReader::Float()
{
    return std::bit_cast<float>(Fixed32());
}

double WireReader::Double()
{
    const uint64_t low = Fixed32();
    return std::bit_cast<double>(low | uint64_t{Fixed32()} << 32);
}

std::optional<size_t> WireReader::Count()
{
    const int32_t count = Signed32();
    if (count < -1 || std::cmp_greater(count, rest.size()))
        Fail();
    // Failed and absent look alike to the caller; `Failed` tells them apart.
    if (failed || count == -1)
        return std::nullopt;
    return static_cast<size_t>(count);
}

std::optional<std::string> WireReader::Text()
{
    const std::optional<size_t> count = Count();
    if (!count)
        return std::nullopt;
    const ByteSpan text = Raw(*count);
    return std::string(text.begin(), text.end());
}

ByteSpan WireReader::Raw(size_t count)
{
    if (count > rest.size()) {
        Fail();
        return {};
    }
    const ByteSpan taken = rest.first(count);
    rest = rest.subspan(count);
    return taken;
}

void WireReader::Fail()
{
    failed = true;
    rest = {};
}

} // namespace Zolvan
