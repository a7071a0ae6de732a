#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace Zolvan {

using ByteSpan = std::span<const uint8_t>;

/// Appends primitives to a growing buffer. `Clear` keeps the memory, so a reused writer is free.
class WireWriter {
public:
    void Byte(uint8_t value) { bytes.push_back(value); }
    void Bool(bool value) { Byte(value ? 1 : 0); }
    void Fixed16(uint16_t value);
    void Fixed32(uint32_t value);
    /// Base 128, lowest group first.
    void Unsigned(uint64_t value);
    /// Zigzag, then base 128.
    void Signed(int64_t value);
    void Float(float value);
    void Double(double value);
    void Text(std::string_view text);
    void Raw(ByteSpan data) { bytes.insert(bytes.end(), data.begin(), data.end()); }
    /// The bytes behind their length, so that a reader can step over them.
    void Block(ByteSpan data);

    ByteSpan Bytes() const { return bytes; }
    size_t Size() const { return bytes.size(); }
    bool Empty() const { return bytes.empty(); }
    void Clear() { bytes.clear(); }

private:
    std::vector<uint8_t> bytes;
};

} // namespace Zolvan
