/*
 * Drives an HttpRequest against a plain socket that the test itself serves. Both ends live on one
 * thread: the request advances only when it is polled, so the helpers alternate between polling
 * and non-blocking socket calls. Receive takes in the request's head, and Answer adds a reply and
 * polls until the request is done.
 */
#include "engine/os/HttpRequest.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <unistd.h>

namespace Zolvan {
namespace {

/// The far end of one exchange, on a loopback port of its own.
class HttpRequestTest : public testing::Test {
protected:
    void SetUp() override
    {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        // The port is left at 0, so the system picks one and getsockname reads it back for the
        // URL. Each of the three calls returns 0 on success, and `||` stops at the first failure.
        socklen_t size = sizeof address;
        auto* generic = reinterpret_cast<sockaddr*>(&address);
        ASSERT_FALSE(bind(listener, generic, size) || listen(listener, 4) ||
                     getsockname(listener, generic, &size));
        options.url = fmt::format("http://127.0.0.1:{}/", ntohs(address.sin_port));
    }

    ~HttpRequestTest() override
    {
        close(caller);
        close(listener);
    }

    /// Polls the request until its head has arrived.
    void Receive(HttpRequest& request)
    {
        while (!request.Poll() && caller < 0)
            caller = accept(listener, nullptr, nullptr);
        std::string head;
        // Reading byte by byte stops right behind the blank line that ends the head.
        for (char byte = 0; !request.Poll() && !head.ends_with("\r\n\r\n");)
            if (recv(caller, &byte, 1, MSG_DONTWAIT) == 1)
                head += byte;
    }

    // `head` follows "HTTP/1.1 " directly, so it may carry further headers after the status, as
    // the redirect test does.
    void Answer(HttpRequest& request, std::string_view head, std::string_view body)
    {
        Receive(request);
        const std::string reply =
            fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\n\r\n{}", head, body.size(), body);
        send(caller, reply.data(), reply.size(), MSG_NOSIGNAL);
        while (!request.Poll()) {
        }
    }

    int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    int caller = -1;
    HttpRequest::Options options{.timeoutSeconds = 60};
};

TEST_F(HttpRequestTest, ARedirectIsReportedAndNotFollowed)
{
    HttpRequest request(options);
    Answer(request, "302 Found\r\nLocation: http://127.0.0.1:1/", "moved");
    EXPECT_EQ(request.Status(), 302);
    EXPECT_EQ(request.Body(), "moved");
    EXPECT_EQ("http://" + request.Reached() + "/", options.url);
    EXPECT_FALSE(request.Succeeded());
}

TEST_F(HttpRequestTest, AResponseOverTheLimitFailsWhole)
{
    // The body has five bytes against a limit of four. Not even the status of 200 may remain, so
    // that nobody takes a truncated answer for a good one.
    options.maximumResponseBytes = 4;
    HttpRequest request(options);
    Answer(request, "200 OK", "12345");
    EXPECT_EQ(request.Status(), 0);
    EXPECT_EQ(request.Body(), "");
    EXPECT_NE(request.Error(), "");
}

TEST_F(HttpRequestTest, ADroppedRequestHangsUp)
{
    // Held in an optional so that the request can be destroyed in the middle of the exchange. A
    // recv of 0 then means that its end was closed.
    std::optional<HttpRequest> request(options);
    Receive(*request);
    request.reset();
    char byte = 0;
    EXPECT_EQ(recv(caller, &byte, 1, 0), 0);
}

TEST_F(HttpRequestTest, AHeaderCannotSmuggleAnother)
{
    options.headers = {{"Authorization", "Bearer x\r\nX-Game-Server: y"}};
    HttpRequest request(options);
    // A line break inside a header value ends the request on its first poll, before it connects:
    // the listener has nobody to accept.
    EXPECT_TRUE(request.Poll());
    EXPECT_LT(accept(listener, nullptr, nullptr), 0);
}

} // namespace
} // namespace Zolvan
