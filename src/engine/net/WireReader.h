#pragma once

#include "engine/net/WireWriter.h"

#include <optional>
#include <string>

namespace Zolvan {

class NetworkManager;

/// Reads primitives from untrusted bytes. The first bad read sets `Failed`, and every later read
/// gives zero: read a whole message, then ask once.
class WireReader {
public:
    /// `network` is where the object references in these bytes are looked up.
    explicit WireReader(ByteSpan bytes, NetworkManager* network = nullptr)
        : rest(bytes), network(network)
    {
    }

    uint8_t Byte();
    bool Bool() { return Byte() != 0; }
    uint16_t Fixed16();
    uint32_t Fixed32();
    uint64_t Unsigned();
    int64_t Signed();
    uint32_t Unsigned32();
    int32_t Signed32();
    float Float();
    double Double();
    /// The length of a text or array; nothing for an absent one. A count below -1 or above the
    /// bytes left fails, so nothing is ever allocated on a peer's word alone.
    std::optional<size_t> Count();
    std::optional<std::string> Text();
    ByteSpan Raw(size_t count);
    ByteSpan Block() { return Raw(Unsigned()); }

    void Fail();
    bool Failed() const { return failed; }
    size_t Remaining() const { return rest.size(); }
    NetworkManager* Network() const { return network; }

private:
    ByteSpan rest;
    NetworkManager* network;
    bool failed = false;
};

} // namespace Zolvan
