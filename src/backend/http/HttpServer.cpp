// The only file that includes Asio and Beast, which are slow to compile.
#include "backend/http/HttpServer.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"

#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

#include <sys/resource.h>

#include <fstream>
#include <list>

namespace Zolvan::Backend {
namespace {

namespace asio = boost::asio;
namespace http = boost::beast::http;

using asio::awaitable;
using asio::use_awaitable;
using asio::ip::tcp;
using Time = std::chrono::steady_clock::time_point;
using namespace std::chrono_literals;

constexpr size_t MaximumBodyBytes = 64 * 1024;
/// For all of a request that is not body: its head, chunk sizes and trailers.
constexpr size_t MaximumFramingBytes = 8 * 1024;
constexpr int MaximumFields = 64;
constexpr size_t ReadBytes = 4096;
constexpr size_t MaximumDiscardedBytes = 4 * MaximumBodyBytes;

/// At its worst, under TLS and with a whole body, a connection takes some 150 KiB.
constexpr size_t MaximumConnections = 256;
/// Kept free for the database and the process itself.
constexpr size_t ReservedFiles = 32;

constexpr auto SweepInterval = 100ms;

/// A guest that is told to stop as well still has changes to bring. On a busy machine, a full game
/// server sends the first within 0.1 s, and one that waits for another's answer right after it.
constexpr auto FarewellPause = 750ms;
constexpr auto LongestFarewell = 3s;
/// Guests with changes call more often than this, also while all their calls fail.
constexpr auto GuestInterval = 10s;

Time Now()
{
    return std::chrono::steady_clock::now();
}

size_t ConnectionLimit()
{
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    const size_t reserved = std::min<size_t>(ReservedFiles, files.rlim_cur / 2);
    return std::min<size_t>(MaximumConnections, files.rlim_cur - reserved);
}

/// The certificate and its key. Files that are renewed while it runs take effect by themselves.
class Tls {
public:
    explicit Tls(const HttpServer::Settings& settings)
        : certificatePath(settings.certificatePath), keyPath(settings.keyPath)
    {
        if (!certificatePath.empty())
            Load();
    }

    bool IsOn() const { return context.has_value(); }

    /// For the next connection; looking at the files costs little beside its handshake.
    asio::ssl::context& Current()
    {
        try {
            Load();
        } catch (const std::runtime_error& failure) {
            // Most likely only one of the two has been replaced yet.
            Log::Error("{}; the last ones stay in use", failure.what());
        }
        return *context;
    }

private:
    /// Does nothing while the files hold what they held the last time.
    void Load()
    {
        std::array<std::string, 2> found = {Files::Read(certificatePath).value_or(""),
                                            Files::Read(keyPath).value_or("")};
        if (found == seen)
            return;
        seen = std::move(found);
        const auto& [certificate, key] = seen;
        try {
            asio::ssl::context next(asio::ssl::context::tls_server);
            SSL_CTX_set_min_proto_version(next.native_handle(), TLS1_2_VERSION);
            if (IsOn()) // Later on, nobody is there to type a key's pass phrase.
                next.set_password_callback([](auto...) { return std::string(); });
            next.use_certificate_chain(asio::buffer(certificate));
            next.use_private_key(asio::buffer(key), asio::ssl::context::pem);
            if (SSL_CTX_check_private_key(next.native_handle()) == 1) {
                if (IsOn())
                    Log::Info("the renewed certificate is in use");
                context = std::move(next);
                return;
            }
        } catch (const boost::system::system_error&) {
        }
        throw std::runtime_error("cannot use the certificate and key");
    }

    const std::string certificatePath;
    const std::string keyPath;
    std::array<std::string, 2> seen;
    std::optional<asio::ssl::context> context;
};

HttpServer::Request Unpack(http::request<http::string_body> message)
{
    const std::string target = message.target();
    HttpServer::Request request{.method = message.method_string(),
                                .path = target.substr(0, target.find('?')),
                                .body = std::move(message.body()),
                                .keepAlive = message.keep_alive()};
    for (const auto& field : message) {
        std::string name = field.name_string();
        for (char& letter : name)
            letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
        request.headers.emplace(std::move(name), field.value());
    }
    return request;
}

/// Feeds the parser by hand, since Beast's own limits miss endless chunk sizes, trailers, and
/// fields that come in small pieces. Throws a Refusal for what is too large or malformed.
awaitable<HttpServer::Request> ReadRequest(auto& stream)
{
    http::request_parser<http::string_body> parser;
    parser.header_limit(MaximumFramingBytes);
    parser.body_limit(MaximumBodyBytes);
    parser.eager(true);
    boost::beast::flat_buffer unparsed;
    size_t received = 0;

    while (!parser.is_done()) {
        const size_t count =
            co_await stream.async_read_some(unparsed.prepare(ReadBytes), use_awaitable);
        unparsed.commit(count);
        received += count;

        const bool hadHead = parser.is_header_done();
        boost::system::error_code error;
        unparsed.consume(parser.put(unparsed.data(), error));
        const auto& message = parser.get();
        Require(error != http::error::body_limit, Status::TooLarge, "the body is too large");
        Require(error != http::error::header_limit &&
                    received - message.body().size() <= MaximumFramingBytes &&
                    std::distance(message.begin(), message.end()) <= MaximumFields,
                Status::HeadTooLarge, "the head is too large");
        Require(!error || error == http::error::need_more, Status::BadRequest, "this is not HTTP");

        if (!hadHead && parser.is_header_done() && message[http::field::expect] == "100-continue") {
            constexpr std::string_view GoOn = "HTTP/1.1 100 Continue\r\n\r\n";
            co_await asio::async_write(stream, asio::buffer(GoOn), use_awaitable);
        }
    }
    co_return Unpack(parser.release());
}

awaitable<void> WriteReply(auto& stream, HttpServer::Reply reply, bool keepAlive)
{
    http::response<http::string_body> message;
    message.result(static_cast<unsigned>(reply.status));
    message.set(http::field::content_type, "application/json");
    message.keep_alive(keepAlive);
    message.body() = std::move(reply.json);
    message.prepare_payload();
    co_await http::async_write(stream, message, use_awaitable);
}

/// Closing with bytes unread would reset the connection, and the caller could lose the reply.
awaitable<void> AwaitHangUp(tcp::socket& socket)
{
    socket.shutdown(tcp::socket::shutdown_send);
    std::array<char, ReadBytes> rest;
    for (size_t discarded = 0; discarded < MaximumDiscardedBytes;)
        discarded += co_await socket.async_read_some(asio::buffer(rest), use_awaitable);
}

/// Served by one coroutine, which ends at its next step once the socket is closed.
struct Connection {
    tcp::socket socket;
    /// Empty while the handler has its request: then the wait is not the caller's doing.
    std::optional<Time> deadline;
    bool isGuest = false; ///< Who may ask again.

    bool IsOpen() const { return socket.is_open(); }
    bool IsCallersTurn() const { return deadline.has_value(); }
    bool IsIdle() const { return IsOpen() && IsCallersTurn(); }
    bool IsWaitingGuest() const { return isGuest && !IsCallersTurn(); }
    /// Where the caller has reached this server, unless something in between did so for it.
    std::string Address() const
    {
        boost::system::error_code ignored;
        const tcp::endpoint own = socket.local_endpoint(ignored);
        return fmt::format("{}:{}", own.address().to_string(), own.port());
    }
    void Drop()
    {
        boost::system::error_code ignored;
        socket.close(ignored);
    }
};

} // namespace

class HttpServer::Loop {
public:
    Loop(const Settings& settings, Handler handler, std::string visitPath)
        : patience(settings.patience), handler(std::move(handler)), visitPath(std::move(visitPath)),
          tls(settings)
    {
        if (Files::Exists(this->visitPath))
            lastUnheldGuest = Now();
    }

    int Bind(const std::string& host, int port)
    {
        try {
            const auto addresses = tcp::resolver(io).resolve(host, std::to_string(port));
            acceptor = tcp::acceptor(io, addresses.begin()->endpoint());
            return acceptor.local_endpoint().port();
        } catch (const boost::system::system_error&) {
            throw std::runtime_error(fmt::format("cannot listen on {}:{}", host, port));
        }
    }

    void Run()
    {
        const auto rethrow = [](std::exception_ptr failure) {
            if (failure)
                std::rethrow_exception(failure);
        };
        asio::co_spawn(io, Accept(), rethrow);
        asio::co_spawn(io, Sweep(), rethrow);
        io.run();
    }

    void Stop()
    {
        asio::post(io, [this] {
            lastChange = Now();
            latestStop = lastChange + LongestFarewell;
            StopIfDue();
        });
    }

private:
    bool Stopping() const { return !acceptor.is_open(); }

    /// Puts the stop off while a guest is there and its changes keep coming.
    void StopIfDue()
    {
        if (Stopping())
            return;
        const Time now = Now();
        const bool visited = now < lastUnheldGuest + GuestInterval ||
                             std::ranges::any_of(connections, &Connection::isGuest);
        if (visited && !std::exchange(visitNoted, true))
            std::ofstream{visitPath};
        if (!latestStop)
            return;
        // Once a slow disk has taken a change, its guest may bring the next.
        if (std::ranges::any_of(connections, &Connection::IsWaitingGuest))
            *latestStop += SweepInterval;
        const bool quiet = now > lastChange + FarewellPause &&
                           std::ranges::all_of(connections, &Connection::IsCallersTurn);
        if (!visited || quiet || now > *latestStop) {
            acceptor.close();
            if (!visited)
                Files::Remove(visitPath);
        }
    }

    /// The other half of the places is for newcomers.
    bool HasPlaceForGuest() const
    {
        return size_t(std::ranges::count_if(connections, &Connection::isGuest)) <
               connectionLimit / 2;
    }

    awaitable<void> Pause()
    {
        asio::steady_timer timer(io, SweepInterval);
        co_await timer.async_wait(use_awaitable);
    }

    awaitable<void> Accept()
    {
        while (!Stopping()) {
            boost::system::error_code error;
            tcp::socket socket =
                co_await acceptor.async_accept(asio::redirect_error(use_awaitable, error));
            if (!error)
                Admit(std::move(socket));
            else if (error != asio::error::connection_aborted)
                co_await Pause(); // Out of files or memory, most likely.
        }
    }

    /// When all places are taken, the caller that has dawdled longest gives up its own.
    void Admit(tcp::socket socket)
    {
        if (size_t(std::ranges::count_if(connections, &Connection::IsOpen)) >= connectionLimit) {
            const auto oldest = std::ranges::find_if(
                connections, [](const auto& each) { return each.IsIdle() && !each.isGuest; });
            if (oldest == connections.end())
                return;
            oldest->Drop();
        }
        const auto added =
            connections.insert(connections.end(), {std::move(socket), Now() + patience});
        // Whatever goes wrong with a connection ends that one alone.
        asio::co_spawn(io, Serve(*added),
                       [this, added](std::exception_ptr) { connections.erase(added); });
    }

    awaitable<void> Sweep()
    {
        while (!Stopping() || !connections.empty()) {
            co_await Pause();
            StopIfDue();
            for (Connection& connection : connections) {
                if (connection.IsIdle() && (Stopping() || Now() > *connection.deadline))
                    connection.Drop();
            }
        }
    }

    awaitable<void> Serve(Connection& connection)
    {
        connection.socket.set_option(tcp::no_delay(true));
        if (tls.IsOn()) {
            asio::ssl::stream<tcp::socket&> stream(connection.socket, tls.Current());
            co_await stream.async_handshake(asio::ssl::stream_base::server, use_awaitable);
            co_await Exchange(connection, stream);
        } else {
            co_await Exchange(connection, connection.socket);
        }
        co_await AwaitHangUp(connection.socket);
    }

    awaitable<void> Exchange(Connection& connection, auto& stream)
    {
        do {
            Reply reply;
            bool keepAlive = false;
            bool changes = false;
            try {
                Request request = co_await ReadRequest(stream);
                connection.deadline.reset();
                keepAlive = request.keepAlive;
                changes = request.method != "GET";
                reply = co_await Ask(std::move(request));
            } catch (const Refusal& refusal) {
                reply = {refusal.status, refusal.Json()};
            }
            connection.deadline = Now() + patience;
            const bool toGuest = !reply.guestReached.empty();
            connection.isGuest = toGuest && keepAlive && (connection.isGuest || HasPlaceForGuest());
            // A proxy in between may hang up at any time, though the guest is still there.
            if (toGuest && !(connection.isGuest && reply.guestReached == connection.Address()))
                lastUnheldGuest = Now();
            if (toGuest && changes && reply.status == Status::Ok)
                lastChange = Now();
            co_await WriteReply(stream, std::move(reply), connection.isGuest);
        } while (connection.isGuest);
    }

    awaitable<Reply> Ask(Request request)
    {
        Reply reply;
        asio::steady_timer answered(io, Time::max());
        handler(std::move(request), [&, this](Reply given) {
            asio::post(io, [&, given = std::move(given)]() mutable {
                reply = std::move(given);
                answered.cancel();
            });
        });
        boost::system::error_code cancelled;
        co_await answered.async_wait(asio::redirect_error(use_awaitable, cancelled));
        co_return reply;
    }

    const std::chrono::milliseconds patience;
    const size_t connectionLimit = ConnectionLimit();
    const Handler handler;
    const std::string visitPath;
    Tls tls;
    asio::io_context io;
    tcp::acceptor acceptor{io};
    std::list<Connection> connections; ///< Oldest first.
    bool visitNoted = false;
    Time lastUnheldGuest;           ///< Who may be there without a connection.
    Time lastChange;                ///< By a guest.
    std::optional<Time> latestStop; ///< Once it is told to.
};

HttpServer::HttpServer(Settings settings, Handler handler, std::string visitPath)
    : loop(std::make_unique<Loop>(settings, std::move(handler), std::move(visitPath)))
{
}

HttpServer::~HttpServer() = default;

int HttpServer::Bind(const std::string& host, int port)
{
    return loop->Bind(host, port);
}

void HttpServer::Run()
{
    loop->Run();
}

void HttpServer::Stop()
{
    loop->Stop();
}

} // namespace Zolvan::Backend
