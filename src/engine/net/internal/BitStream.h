#pragma once

#include "engine/net/WireReader.h"

namespace Zolvan {

/// Packs numbers without regard to bytes. `Unsigned` and `Signed` write exponential-Golomb codes: a
/// number of up to `usual` bits takes one bit more, and each doubling beyond that two more.
class BitWriter {
public:
    void Bits(uint64_t value, int count);
    void Flag(bool value) { Bits(value, 1); }
    void Unsigned(uint32_t value, int usual);
    void Signed(int32_t value, int usual);

    /// The last byte is filled up with zeros.
    ByteSpan Bytes() const { return bytes; }
    void Clear();

private:
    std::vector<uint8_t> bytes;
    size_t written = 0;
};

/// Reads those from untrusted bytes. The first bad read sets `Failed`.
class BitReader {
public:
    explicit BitReader(ByteSpan bytes) : bytes(bytes) {}

    uint64_t Bits(int count);
    bool Flag() { return Bits(1); }
    uint32_t Unsigned(int usual);
    int32_t Signed(int usual);

    bool Failed() const { return failed; }

private:
    ByteSpan bytes;
    size_t read = 0;
    bool failed = false;
};

} // namespace Zolvan
