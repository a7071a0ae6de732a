#include "backend/http/Service.h"

#include "backend/Characters.h"
#include "backend/Refusal.h"
#include "backend/Secrets.h"
#include "backend/WorkExchange.h"
#include "backend/storage/Transaction.h"

#include <httplib.h>

#include <cstdio>
#include <thread>

namespace Zolvan::Backend {
namespace {

using httplib::Request;
using httplib::Response;

constexpr size_t MaximumBodyBytes = 64 * 1024;
/// Matching a pattern takes some 500 bytes of stack for each byte of the path.
constexpr size_t MaximumPathBytes = 256;

/// Sign-ins can never take the threads that game servers need.
constexpr size_t Threads = HashingGate::MaximumAdmitted + 40;

std::unique_ptr<httplib::Server> MakeServer(const Service::Settings& settings)
{
    if (settings.certificatePath.empty())
        return std::make_unique<httplib::Server>();

    auto server = std::make_unique<httplib::SSLServer>(settings.certificatePath.c_str(),
                                                       settings.keyPath.c_str());
    if (!server->is_valid())
        throw std::runtime_error("cannot use the certificate and key");
    return server;
}

std::string BearerToken(const Request& request)
{
    constexpr std::string_view scheme = "Bearer ";
    const std::string header = request.get_header_value("Authorization");
    Require(header.starts_with(scheme), Status::Unauthorized, "a bearer token is needed");
    return header.substr(scheme.size());
}

std::string CharacterInPath(const Request& request)
{
    return Fields::CanonicalId(request.matches[1]);
}

/// The library's own limit sees only the declared length, not chunked or compressed bodies.
std::string ReadBody(const Request& request, const httplib::ContentReader& reader)
{
    Require(!request.is_multipart_form_data(), Status::BadRequest, "the body must be JSON");
    std::string body;
    const bool complete = reader([&](const char* data, size_t size) {
        body.append(data, size);
        return body.size() <= MaximumBodyBytes;
    });
    const auto declared = request.get_header_value<uint64_t>("Content-Length");
    Require(body.size() <= MaximumBodyBytes && declared <= MaximumBodyBytes, Status::TooLarge,
            "the body is too large");
    Require(complete, Status::BadRequest, "the body is cut short");
    return body;
}

void Reply(Response& response, int status, const Document& body)
{
    response.status = status;
    response.set_content(body.dump(), "application/json");
}

template <class Work>
void Answer(Response& response, Work work)
{
    try {
        Reply(response, 200, work());
    } catch (const Refusal& refusal) {
        Reply(response, static_cast<int>(refusal.status), {{"error", refusal.what()}});
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "call failed: %s\n", failure.what());
        Reply(response, static_cast<int>(Status::Unavailable), {{"error", "try again later"}});
    }
}

} // namespace

Service::Service(Settings chosen)
    : settings(std::move(chosen)), database(settings.databasePath),
      accounts(database, settings.clock), server(MakeServer(settings))
{
    if (settings.serverCredential.empty())
        throw std::runtime_error("the game-server credential is empty");

    server->new_task_queue = [] { return new httplib::ThreadPool(Threads); };
    server->set_payload_max_length(MaximumBodyBytes);
    server->set_tcp_nodelay(true);
    // An idle connection would hold a thread.
    server->set_keep_alive_max_count(1);
    // The library's default would let a second service share the port unnoticed.
    server->set_socket_options([this](int socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        listener = socket;
    });
    AddAccountCalls();
    AddGameServerCalls();
    RefuseOtherCalls();
}

Service::~Service() = default;

int Service::Bind(const std::string& host, int port)
{
    const int bound = port == 0                          ? server->bind_to_any_port(host)
                      : server->bind_to_port(host, port) ? port
                                                         : -1;
    // The library queues five connections; a sixth caller would stall for a second.
    if (bound < 0 || listen(listener, SOMAXCONN) != 0)
        throw std::runtime_error("cannot listen on " + host + ":" + std::to_string(port));
    return bound;
}

void Service::Run()
{
    if (!server->listen_after_bind())
        throw std::runtime_error("cannot accept connections");
}

void Service::Stop()
{
    // The library ignores a stop that comes before its loop has begun.
    while (!server->is_running())
        std::this_thread::yield();
    server->stop();
}

void Service::AddAccountCalls()
{
    Add("POST", "/api/auth/register", [this](const Request&, Document body) {
        accounts.Register(Fields::Text(body, "login"), Fields::Text(body, "password"));
        return Document::object();
    });
    Add("POST", "/api/auth/login", [this](const Request&, Document body) {
        const Accounts::Session session =
            accounts.LogIn(Fields::Text(body, "login"), Fields::Text(body, "password"));
        return Document{{"accessToken", session.token}};
    });
    Add("POST", "/api/auth/game-ticket", [this](const Request& request, Document) {
        return Document{{"ticket", accounts.IssueTicket(BearerToken(request))}};
    });
    Add("POST", "/api/auth/logout", [this](const Request& request, Document) {
        accounts.LogOut(BearerToken(request));
        return Document::object();
    });
}

void Service::AddGameServerCalls()
{
    Add("POST", "/internal/game-tickets/consume", [this](const Request&, Document body) {
        const Accounts::Identity identity = accounts.ConsumeTicket(Fields::Text(body, "ticket"));
        return Document{{"accountId", identity.account}, {"characterId", identity.character}};
    });

    const std::string statePath = "/internal/characters/([^/]{1,64})/state";
    Add("GET", statePath, [this](const Request& request, Document) {
        Transaction transaction(database);
        return Characters::Load(transaction, CharacterInPath(request));
    });
    Add("PUT", statePath, [this](const Request& request, Document body) {
        Transaction transaction(database);
        const int64_t version = Characters::Save(transaction, CharacterInPath(request),
                                                 std::move(body), settings.clock());
        transaction.Commit();
        return Document{{"version", version}};
    });

    Add("GET", "/internal/work/([^/]{1,64})", [this](const Request& request, Document) {
        Transaction transaction(database);
        Document board =
            WorkExchange(transaction, CharacterInPath(request), settings.clock()).Board();
        transaction.Commit();
        return board;
    });
    Add("POST", "/internal/work/action", [this](const Request&, Document body) {
        Transaction transaction(database);
        WorkExchange(transaction, Fields::Id(body, "actor"), settings.clock())
            .Act(Fields::Text(body, "action"), Fields::Id(body, "order"),
                 Fields::Integer(body, "job"));
        transaction.Commit();
        return Document::object();
    });
}

/// Left to itself, the library reads a chunked body of any size into memory before it finds that no
/// call wants it.
void Service::RefuseOtherCalls()
{
    const auto refuse = [](Response& response) {
        Reply(response, static_cast<int>(Status::NotFound), {{"error", "no such call"}});
    };
    const auto leaveUnread = [refuse](const Request&, Response& response,
                                      const httplib::ContentReader&) { refuse(response); };
    const std::string anyPath = R"([\s\S]*)";
    server->Post(anyPath, leaveUnread);
    server->Put(anyPath, leaveUnread);

    server->set_pre_routing_handler([refuse](const Request& request, Response& response) {
        using enum httplib::Server::HandlerResponse;
        const std::string& method = request.method;
        if ((method == "GET" || method == "POST" || method == "PUT") &&
            request.path.size() <= MaximumPathBytes)
            return Unhandled;
        refuse(response);
        return Handled;
    });
}

void Service::Add(std::string_view method, const std::string& path, Call call)
{
    const bool gameServersOnly = path.starts_with("/internal/");
    const auto serve = [=, this](const Request& request, std::string_view body) {
        if (gameServersOnly) {
            const std::string credential = request.get_header_value("X-Game-Server");
            Require(Secrets::Equal(credential, settings.serverCredential), Status::Unauthorized,
                    "the game-server credential is needed");
        }
        return call(request, Fields::ParseObject(body));
    };
    const auto withBody = [serve](const Request& request, Response& response,
                                  const httplib::ContentReader& reader) {
        Answer(response, [&] { return serve(request, ReadBody(request, reader)); });
    };

    if (method == "POST") {
        server->Post(path, withBody);
    } else if (method == "PUT") {
        server->Put(path, withBody);
    } else {
        server->Get(path, [serve](const Request& request, Response& response) {
            Answer(response, [&] { return serve(request, "{}"); });
        });
    }
}

} // namespace Zolvan::Backend
