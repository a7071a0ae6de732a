#pragma once

#include "backend/Fields.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Zolvan::Backend {

struct HttpReply {
    int status = 0; ///< 0 when nothing answered.
    Document body;
};

/// A bare connection to a loopback port, which can say anything at any pace.
class Caller {
public:
    explicit Caller(int port) : socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
    {
        const sockaddr_in address{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}};
        std::ignore = connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    }
    Caller(const Caller&) = delete;
    Caller& operator=(const Caller&) = delete;
    ~Caller() { close(socket); }

    /// False once the other side has hung up.
    bool Write(std::string_view bytes)
    {
        return send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL) == std::ssize(bytes);
    }

    /// Waits for some of a reply, and drops it.
    bool Hears()
    {
        char block[4096];
        return recv(socket, block, sizeof block, 0) > 0;
    }

    /// Reads until the other side hangs up.
    HttpReply Reply()
    {
        std::string text;
        char block[4096];
        for (ssize_t count = 0; (count = recv(socket, block, sizeof block, 0)) > 0;)
            text.append(block, count);

        const size_t headEnd = text.find("\r\n\r\n");
        if (headEnd == text.npos)
            return {};
        return {std::stoi(text.substr(text.find(' '))),
                Document::parse(text.substr(headEnd), nullptr, false)};
    }

private:
    int socket;
};

} // namespace Zolvan::Backend
