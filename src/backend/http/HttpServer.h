#pragma once

#include "backend/Refusal.h"

#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <string>

namespace Zolvan::Backend {

/// HTTP and HTTPS on one thread. A caller that is slow, silent or endless costs a bounded amount of
/// memory for a bounded time, and holds nobody else up.
class HttpServer {
public:
    struct Settings {
        /// PEM files. Without them it speaks plain HTTP.
        std::string certificatePath;
        std::string keyPath;
        /// For a caller's handshake and whole request together, and again for taking the reply.
        std::chrono::milliseconds patience = std::chrono::seconds(10);
    };

    struct Request {
        std::string method;
        std::string path;
        /// By name, in lower case.
        std::map<std::string, std::string> headers;
        std::string body;
        bool keepAlive = false;

        /// Empty when it was not sent.
        std::string Header(const std::string& name) const
        {
            const auto found = headers.find(name);
            return found == headers.end() ? "" : found->second;
        }
    };

    struct Reply {
        Status status;
        std::string json;
        /// The address at which a guest has reached the server; empty for everyone else. A guest
        /// may ask again on the same connection, and has left once it hangs up. But where the
        /// address is not the server's own, a proxy in between may have hung up instead.
        std::string guestReached = {};
    };

    /// To be called exactly once, on any thread.
    using Respond = std::function<void(Reply)>;
    /// Gets each whole request on the server's thread, so it must not wait for anything.
    using Handler = std::function<void(Request, Respond)>;

    /// A file at `visitPath` tells the next server that guests were there to the last, and will
    /// call again.
    HttpServer(Settings settings, Handler handler, std::string visitPath);
    ~HttpServer();

    /// Takes the address and returns the port, which is a free one when `port` is 0.
    /// Connections queue from here on. Throws when the address is taken.
    int Bind(const std::string& host, int port);

    /// Serves until Stop, and then until every request that the handler holds is answered.
    void Run();
    /// For any thread. While a guest is there, it takes effect only once no more changes come, or
    /// after three seconds. Those do not pass while the handler holds a request of a guest.
    void Stop();

private:
    class Loop;
    std::unique_ptr<Loop> loop;
};

} // namespace Zolvan::Backend
