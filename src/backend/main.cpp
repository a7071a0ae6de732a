/*
 * Reads the command line, then either serves until a signal comes or prints one session as JSON.
 * `Serve` must block the signals before it builds the Service, and bind before it runs; a second
 * thread waits for the signal while the main thread serves. A failed command exits with 1, and a
 * command line that fits no command prints the usage and exits with 2.
 */
#include "backend/http/Service.h"
#include "engine/core/Log.h"

#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <optional>
#include <pthread.h>
#include <span>
#include <thread>

namespace Zolvan::Backend {
namespace {

constexpr const char* Usage =
    "usage: zolvan-backend serve --db FILE [--listen HOST:PORT] [--cert FILE --key FILE]\n"
    "       zolvan-backend session --db FILE LOGIN\n"
    "\n"
    "serve    runs the account service; GAME_SERVER_CREDENTIAL must be set\n"
    "session  prints a launch record for LOGIN, making the account if it is new;\n"
    "         refuses a login that has a password\n";

struct Arguments {
    std::string database;
    std::string listen = "127.0.0.1:7771";
    std::string certificate;
    std::string key;
    std::vector<std::string> words;
};

std::optional<Arguments> Parse(std::span<char*> given)
{
    Arguments arguments;
    // Each option points at the field it fills, so a repeated option overwrites the earlier value.
    const std::map<std::string_view, std::string*> options = {{"--db", &arguments.database},
                                                              {"--listen", &arguments.listen},
                                                              {"--cert", &arguments.certificate},
                                                              {"--key", &arguments.key}};
    for (size_t i = 1; i < given.size(); ++i) {
        const auto option = options.find(given[i]);
        // An option takes the next argument whatever it looks like. As the last argument it has no
        // value, falls through to the final branch because of its dash, and the whole line is
        // rejected.
        if (option != options.end() && i + 1 < given.size())
            *option->second = given[++i];
        else if (given[i][0] != '-')
            arguments.words.emplace_back(given[i]);
        else
            return std::nullopt;
    }
    // A certificate and its key come together or not at all.
    if (arguments.database.empty() || arguments.certificate.empty() != arguments.key.empty())
        return std::nullopt;
    return arguments;
}

std::pair<std::string, uint16_t> SplitAddress(const std::string& address)
{
    // The last colon separates the port, so "::1:7771" gives the host "::1" and the port 7771.
    const size_t colon = address.rfind(':');
    if (colon != std::string::npos && colon > 0) {
        uint16_t port = 0;
        const char* end = address.data() + address.size();
        const auto parsed = std::from_chars(address.data() + colon + 1, end, port);
        // The whole rest must be a number that fits 16 bits: "80x" stops before the end, 65536 is
        // out of range, and an empty port is invalid. Port 0 passes and asks for a free one.
        if (parsed.ec == std::errc() && parsed.ptr == end)
            return {address.substr(0, colon), port};
    }
    throw std::runtime_error("--listen takes HOST:PORT");
}

void Serve(const Arguments& arguments)
{
    const char* credential = std::getenv("GAME_SERVER_CREDENTIAL");
    if (!credential || !*credential)
        throw std::runtime_error("set GAME_SERVER_CREDENTIAL to the secret of your game servers");

    // Blocked before any thread starts, so that only the waiter below receives them.
    sigset_t stopSignals;
    sigemptyset(&stopSignals);
    sigaddset(&stopSignals, SIGINT);
    sigaddset(&stopSignals, SIGTERM);
    // Whoever started it with this one ignored, as nohup does, wants it to outlive the terminal.
    if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN)
        sigaddset(&stopSignals, SIGHUP);
    // Threads inherit this mask, and the first of them start in the constructor of Service below.
    pthread_sigmask(SIG_BLOCK, &stopSignals, nullptr);
    // The reader of its log may be gone.
    std::signal(SIGPIPE, SIG_IGN);

    const auto [host, port] = SplitAddress(arguments.listen);
    Service service({arguments.database, credential, {arguments.certificate, arguments.key}});
    // `Bind` is called within the log call, so the line shows the port really taken, also when 0
    // was asked for. It has to stay ahead of `Run`.
    Log::Info("listening on {}:{}", host, service.Bind(host, port));

    std::thread([&service, stopSignals] {
        int received = 0;
        // Takes one signal only. A second one stays blocked, so it does not cut short the wait for
        // guests and open requests.
        sigwait(&stopSignals, &received);
        service.Stop();
    }).detach();
    service.Run();
}

// Opens the file itself and needs no running service. If one is writing, the busy time-out of
// Database makes this wait.
void PrintSession(const std::string& databasePath, const std::string& login)
{
    Database database(databasePath);
    const Accounts::Session session = Accounts(database, SystemTime).OpenLocalSession(login);
    const Document record = {{"zolvan.session", session.token},
                             {"zolvan.login", login},
                             {"zolvan.expires", session.expires * 1000}};
    std::puts(record.dump().c_str());
}

int Run(std::span<char*> given)
{
    const std::optional<Arguments> arguments = Parse(given);
    // Rejected arguments give no words and so end at the usage; `arguments` is dereferenced only
    // where words were found.
    const std::vector<std::string> words =
        arguments ? arguments->words : std::vector<std::string>();
    if (words.size() == 1 && words[0] == "serve") {
        try {
            Serve(*arguments);
        } catch (const std::exception& failure) {
            Log::Error("zolvan-backend: {}", failure.what());
            return 1;
        }
    } else if (words.size() == 2 && words[0] == "session") {
        PrintSession(arguments->database, words[1]);
    } else {
        std::fputs(Usage, stderr);
        return 2;
    }
    return 0;
}

} // namespace
} // namespace Zolvan::Backend

int main(int count, char** arguments)
{
    try {
        return Zolvan::Backend::Run({arguments, static_cast<size_t>(count)});
    } catch (const std::exception& failure) {
        // Reached by failures of `session`, since `Run` catches and logs those of `serve`.
        std::fprintf(stderr, "zolvan-backend: %s\n", failure.what());
        return 1;
    }
}
