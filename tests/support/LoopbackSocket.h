#pragma once

#include "engine/net/WireWriter.h"

#include <optional>

namespace Zolvan {

/// A UDP socket on a free port of 127.0.0.1. It never blocks.
class LoopbackSocket {
public:
    struct Received {
        uint16_t port;
        std::vector<uint8_t> bytes;
    };

    LoopbackSocket();
    LoopbackSocket(const LoopbackSocket&) = delete;
    LoopbackSocket& operator=(const LoopbackSocket&) = delete;
    ~LoopbackSocket();

    uint16_t Port() const { return ownPort; }
    void Send(uint16_t port, ByteSpan bytes) const;
    std::optional<Received> Receive() const;

private:
    int descriptor;
    uint16_t ownPort = 0;
};

} // namespace Zolvan
