#include "game/session/backend/BackendHttp.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/os/HttpRequest.h"
#include "game/session/backend/BackendSettings.h"

#include <map>

namespace Zolvan::BackendHttp {
namespace {

constexpr double TimeoutSeconds = 8;

/// Where the last answer to a game-server call came from.
std::string reachedService;

HttpRequest::Options RequestFor(const BackendCall& call)
{
    HttpRequest::Options options{.url = call.url,
                                 .method = call.method,
                                 .body = call.body,
                                 .timeoutSeconds = TimeoutSeconds};
    if (call.body)
        options.headers.emplace_back("Content-Type", "application/json");
    if (!call.token.empty())
        options.headers.emplace_back("Authorization", "Bearer " + call.token);
    if (call.server) {
        options.headers.emplace_back("X-Game-Server", BackendSettings::ServerCredential());
        // A service that is told to stop waits for the last saves of a server that is still there.
        // The address tells it whether a proxy in between may have hung up instead of the server.
        if (!reachedService.empty())
            options.headers.emplace_back("X-Game-Server-Stays", reachedService);
    }
    return options;
}

/// A refusal by the service is an object that holds its reason and nothing else.
std::string ReasonIn(const std::string& body)
{
    const Json reply = Json::Parse(body).value_or(Json());
    return reply.AsObject().size() == 1 ? reply["error"].AsString() : "";
}

/// Callers try again and again, so a refusal is logged when it begins or changes.
void LogRefusal(const BackendCall& call, const BackendResult& result)
{
    static std::map<std::string, std::string> known;
    if (result.Refusal.empty() || result.Status == call.expected)
        known.erase(call.url);
    else if (std::exchange(known[call.url], result.Refusal) != result.Refusal)
        Log::Warning("The account service refuses {} {}: {}.", call.method, call.url,
                     result.Refusal);
}

} // namespace

Task<BackendResult> Send(BackendCall call)
{
    BackendResult result;
    if (!BackendSettings::AllowedUrl(call.url))
        co_return result;
    if (call.server && BackendSettings::ServerCredential().empty()) {
        result.Status = 401;
        co_return result;
    }

    HttpRequest request(RequestFor(call));
    // Even an instant answer takes a frame, so that callers behave alike whatever the latency.
    request.Poll();
    do {
        co_await NextFrame();
        result.Cancelled = call.cancelled && call.cancelled();
        if (result.Cancelled)
            co_return result;
    } while (!request.Poll());

    result.Status = request.Status();
    if (request.Succeeded())
        result.Json = request.Body();
    else
        result.Refusal = ReasonIn(request.Body());
    if (call.server) {
        LogRefusal(call, result);
        if (result.Status != 0)
            reachedService = request.Reached();
    }
    co_return result;
}

} // namespace Zolvan::BackendHttp
