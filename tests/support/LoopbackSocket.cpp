/*
 * Sends and receives single datagrams on the local machine through the POSIX socket calls. The
 * constructor binds the socket and learns its port, which others need to reach it, and the
 * destructor closes it.
 */
#include "support/LoopbackSocket.h"

#include <arpa/inet.h>
#include <unistd.h>

namespace Zolvan {
namespace {

sockaddr_in Loopback(uint16_t port)
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    return address;
}

sockaddr* Generic(sockaddr_in& address)
{
    return reinterpret_cast<sockaddr*>(&address);
}

} // namespace

LoopbackSocket::LoopbackSocket() : descriptor(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0))
{
    // Port 0 lets the system pick a free one, and getsockname then writes the choice into the
    // address.
    sockaddr_in address = Loopback(0);
    socklen_t size = sizeof address;
    if (bind(descriptor, Generic(address), size) ||
        getsockname(descriptor, Generic(address), &size))
        throw std::runtime_error("there is no UDP port to be had");
    ownPort = ntohs(address.sin_port);
}

LoopbackSocket::~LoopbackSocket()
{
    close(descriptor);
}

void LoopbackSocket::Send(uint16_t port, ByteSpan bytes) const
{
    sockaddr_in address = Loopback(port);
    sendto(descriptor, bytes.data(), bytes.size(), 0, Generic(address), sizeof address);
}

std::optional<LoopbackSocket::Received> LoopbackSocket::Receive() const
{
    uint8_t block[4096];
    sockaddr_in address{};
    socklen_t size = sizeof address;
    const ssize_t count = recvfrom(descriptor, block, sizeof block, 0, Generic(address), &size);
    // With nothing waiting the call fails at once, as the socket does not block. An empty datagram
    // has a count of 0 and is returned.
    if (count < 0)
        return std::nullopt;
    return Received{ntohs(address.sin_port), {block, block + count}};
}

} // namespace Zolvan
