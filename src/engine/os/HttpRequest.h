#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Zolvan {

/// One HTTP exchange. It starts when constructed, advances whenever any request is polled, and is
/// aborted when destroyed. Certificates are verified and redirects are not followed.
///
///     HttpRequest request({.url = url});
///     while (!request.Poll())
///         co_await NextFrame();
///
/// Main thread only.
class HttpRequest {
public:
    struct Options {
        std::string url;
        std::string method = "GET";
        std::vector<std::pair<std::string, std::string>> headers = {};
        std::optional<std::string> body = {};
        double timeoutSeconds = 10;
        /// A longer response fails the request.
        size_t maximumResponseBytes = 4 << 20;
    };

    explicit HttpRequest(const Options& options);
    ~HttpRequest();
    HttpRequest(const HttpRequest&) = delete;
    HttpRequest& operator=(const HttpRequest&) = delete;

    /// Never blocks. True once the request has ended, with or without a response.
    bool Poll();

    /// The status code; 0 until a whole response has arrived.
    int64_t Status() const;
    bool Succeeded() const { return Status() >= 200 && Status() <= 299; }
    const std::string& Body() const;
    /// Why there was no response.
    const std::string& Error() const;
    /// The address and port that it was connected to at last, such as 127.0.0.1:7771.
    const std::string& Reached() const;

private:
    struct Transfer;
    std::unique_ptr<Transfer> transfer;
};

} // namespace Zolvan
