#pragma once

#include "backend/Fields.h"
#include "backend/UnixClock.h"
#include "backend/accounts/Accounts.h"
#include "backend/storage/Database.h"

#include <memory>
#include <string>

namespace httplib {
class Server;
struct Request;
} // namespace httplib

namespace Zolvan::Backend {

/// The service's HTTP face: who may call what, and how a result or a refusal becomes a reply.
class Service {
public:
    struct Settings {
        std::string databasePath;
        std::string serverCredential;
        /// PEM files. Without them the service speaks plain HTTP.
        std::string certificatePath;
        std::string keyPath;
        UnixClock clock = SystemTime;
    };

    explicit Service(Settings settings);
    ~Service();

    /// Takes the address and returns the port, which is a free one when `port` is 0.
    /// Connections queue from here on. Throws when the address is taken.
    int Bind(const std::string& host, int port);

    /// Serves until Stop, then lets the calls in progress finish.
    void Run();

    /// For another thread, once Run has been or is about to be called.
    void Stop();

private:
    /// Gets the request and its parsed body; returns the body of the reply.
    using Call = std::function<Document(const httplib::Request&, Document)>;

    void AddAccountCalls();
    void AddGameServerCalls();
    void RefuseOtherCalls();
    void Add(std::string_view method, const std::string& path, Call call);

    Settings settings;
    Database database;
    Accounts accounts;
    int listener = -1; ///< The listening socket, owned by `server`.
    std::unique_ptr<httplib::Server> server;
};

} // namespace Zolvan::Backend
