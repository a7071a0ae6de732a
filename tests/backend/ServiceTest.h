/*
 * Gives each test a running service and the helpers to call it. The constructor makes a temporary
 * folder and starts the service on its own thread; calls then go over a new connection each, and
 * the destructor stops the service before it deletes the folder. Stop and Start may be repeated
 * within a test: the database and `now` carry over, while the port changes. The clock handed to
 * the service reads `now` under `disk`, which lets a test move time or stall the service.
 */
#pragma once

#include "Caller.h"

#include "backend/Secrets.h"
#include "backend/http/Service.h"

#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <future>
#include <thread>

namespace Zolvan::Backend {

/// A real service on a free loopback port, with a database of its own and a clock the test moves.
class ServiceTest : public testing::Test {
protected:
    static constexpr const char* Credential = "test-credential";

    ServiceTest()
    {
        Secrets::Initialize();
        folder = std::filesystem::temp_directory_path() / ("zolvan-" + Secrets::NewGuid());
        std::filesystem::create_directory(folder);
        Start();
    }

    ~ServiceTest() override
    {
        Stop();
        std::filesystem::remove_all(folder);
    }

    std::string PathOf(const std::string& file) const { return folder / file; }
    std::string DatabasePath() const { return PathOf("world.db"); }

    Service::Settings Settings()
    {
        // Accounts made by LocalToken share this clock, so don't call that helper on a thread that
        // holds `disk`: it could lock the mutex twice.
        return {DatabasePath(), Credential, http, [this] {
                    const std::lock_guard working(disk);
                    return now.load();
                }};
    }

    void Start()
    {
        service = std::make_unique<Service>(Settings());
        // Port 0 lets the system pick a free one. Binding before the thread starts means that
        // `port` is known when Start returns.
        port = service->Bind("127.0.0.1", 0);
        thread = std::thread([this] { service->Run(); });
    }

    void Stop()
    {
        // Null after an earlier Stop, or when the Service constructor threw in Start, so the
        // destructor can call this in either case.
        if (!service)
            return;
        service->Stop();
        // The thread uses `service` until Run returns, so it is joined before the object is
        // destroyed.
        thread.join();
        service.reset();
    }

    HttpReply Send(const std::string& method, const std::string& path, const std::string& body,
                   const std::map<std::string, std::string>& headers = {
                       {"X-Game-Server", Credential}}) const
    {
        std::string request =
            fmt::format("{} {} HTTP/1.1\r\nContent-Length: {}\r\n", method, path, body.size());
        // Headers passed by a caller replace the default, so WithToken sends no game server
        // credential.
        for (const auto& [name, value] : headers)
            request += fmt::format("{}: {}\r\n", name, value);
        Caller caller(port);
        caller.Write(request + "\r\n" + body);
        return caller.Reply();
    }

    HttpReply WithToken(const std::string& path, const std::string& token) const
    {
        return Send("POST", path, "{}", {{"Authorization", "Bearer " + token}});
    }

    std::string LocalToken(const std::string& login)
    {
        // Opens the session straight in the database file, next to the running service, so a
        // refusal arrives as an exception and not as a status.
        Database database(DatabasePath());
        return Accounts(database, Settings().clock).OpenLocalSession(login).token;
    }

    std::string Ticket(const std::string& token) const
    {
        return WithToken("/api/auth/game-ticket", token).body.at("ticket");
    }

    HttpReply Consume(const std::string& ticket) const
    {
        return Send("POST", "/internal/game-tickets/consume", Document{{"ticket", ticket}}.dump());
    }

    std::string NewCharacter(const std::string& login)
    {
        // Follows the whole path from local session to ticket to consumption, which names the
        // login's character. The same login gets the same character again.
        return Consume(Ticket(LocalToken(login))).body.at("characterId");
    }

    static std::string StatePath(const std::string& character)
    {
        return "/internal/characters/" + character + "/state";
    }

    Document Load(const std::string& character) const
    {
        return Send("GET", StatePath(character), "").body;
    }

    static Document Snapshot(int64_t version, int64_t balance)
    {
        return {{"balance", balance}, {"version", version}, {"saveId", Secrets::NewGuid()}};
    }

    HttpReply Save(const std::string& character, const Document& snapshot) const
    {
        return Send("PUT", StatePath(character), snapshot.dump());
    }

    /// Runs two calls side by side and returns their statuses, the lower first.
    template <class First, class Second>
    static std::pair<int, int> Race(First first, Second second)
    {
        std::future<int> other = std::async(std::launch::async, first);
        const int own = second();
        return std::minmax({own, other.get()});
    }

    // Atomic because the service's thread reads it while the test moves it.
    std::atomic<int64_t> now = 1'800'000'000;
    std::mutex disk; ///< Each save takes it. A test that holds it makes the disk stall.
    HttpServer::Settings http;
    int port = 0;

private:
    std::filesystem::path folder;
    std::unique_ptr<Service> service;
    std::thread thread;
};

} // namespace Zolvan::Backend
