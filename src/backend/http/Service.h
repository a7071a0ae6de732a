#pragma once

#include "backend/Fields.h"
#include "backend/UnixClock.h"
#include "backend/accounts/Accounts.h"
#include "backend/http/HttpServer.h"
#include "backend/http/Workers.h"
#include "backend/storage/Database.h"

#include <atomic>
#include <string>
#include <vector>

namespace Zolvan::Backend {

/// The service's HTTP face: who may call what, which threads serve it, and how a result or a
/// refusal becomes a reply.
class Service {
public:
    struct Settings {
        std::string databasePath;
        std::string serverCredential;
        HttpServer::Settings http;
        UnixClock clock = SystemTime;
    };

    explicit Service(Settings settings);

    /// As those of `HttpServer`. Its guests are game servers, who may still have saves to bring.
    int Bind(const std::string& host, int port) { return server.Bind(host, port); }
    void Run() { server.Run(); }
    /// Players are refused from here on.
    void Stop();

private:
    using Request = HttpServer::Request;
    /// Gets the request and its parsed body; returns the body of the reply.
    using Call = std::function<Document(const Request&, Document)>;

    struct Route {
        std::string_view method;
        std::string_view path; ///< "*" stands for a character's id.
        Workers& workers;
        Call call;
    };

    void AddAccountCalls();
    void AddGameServerCalls();
    void Add(std::string_view method, std::string_view path, Workers& workers, Call call);
    void Dispatch(Request request, HttpServer::Respond respond);

    Settings settings;
    Database database;
    Accounts accounts;
    std::vector<Route> routes;
    std::atomic<bool> stopping = false;
    HttpServer server;

    // Each kind of call has threads of its own, so that players can never take a game server's.
    Workers gameServers{4, 256};
    Workers players{1, 64};
    /// Each of these threads takes 64 MiB while it hashes.
    Workers passwords{3, 21};
};

} // namespace Zolvan::Backend
