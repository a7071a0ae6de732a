#pragma once

#include "engine/core/Json.h"
#include "engine/core/Ref.h"
#include "game/session/persistence/CharacterSnapshot.h"

#include <functional>
#include <map>
#include <set>

namespace Zolvan {

/// An account service with one account, on a real loopback socket. It answers from the frame loop,
/// so a test that steps frames decides everything that happens.
class StandInBackend : public Tracked {
public:
    static constexpr const char* Login = "tester";
    static constexpr const char* Password = "a long enough password";
    static constexpr const char* Credential = "test-credential";

    struct Request {
        std::string method;
        std::string path;
        std::string head; ///< The request line and the headers, as sent.
        Json body;
        double at = 0; ///< Unscaled seconds.
    };
    struct Reply {
        int status = 200;
        /// Like the service, it says why it refuses a call.
        Json body = status < 400 ? Json::Object() : Json::Object({{"error", "not today"}});
    };

    StandInBackend();
    ~StandInBackend();

    /// What the server loads; a save replaces it.
    CharacterSnapshot character;
    /// Asked first. It may answer in the service's place.
    std::function<std::optional<Reply>(const Request&)> intercept;
    /// While set, requests are noted but their answers wait.
    bool stalled = false;

    std::string Url() const;
    std::string IssueTicket();
    /// Every request so far whose request line contains the text: "PUT", "/api/auth/login".
    std::vector<Request> Requests(std::string_view part) const;

private:
    struct Caller {
        std::string received;
        std::optional<Request> request;
    };

    void Serve();
    /// True when the caller is done with.
    bool Serve(int socket, Caller& caller);
    Reply Answer(const Request& request);
    Reply Store(const Json& body);

    int listener = -1;
    uint16_t port = 0;
    std::map<int, Caller> callers;
    std::vector<Request> requests;
    std::set<std::string> tickets;
};

} // namespace Zolvan
