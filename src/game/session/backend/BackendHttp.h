#pragma once

#include "engine/scene/Routine.h"
#include "game/session/backend/BackendResult.h"

#include <functional>

namespace Zolvan {

struct BackendCall {
    std::string url;
    std::string method = "POST";
    /// JSON, usually from `RecordJson::Write`.
    std::optional<std::string> body = {};
    /// The bearer token of a signed-in client.
    std::string token = {};
    /// A game-server call, which carries the server credential.
    bool server = false;
    /// The status of a refusal that is no trouble, and is not logged.
    int64_t expected = 0;
    /// Asked once a frame; true aborts the request.
    std::function<bool()> cancelled = {};
};

namespace BackendHttp {

/// Every call to the backend goes through here. It is tried once, for at most eight seconds:
///
///     const BackendResult result = co_await BackendHttp::Send({.url = url, .server = true});
Task<BackendResult> Send(BackendCall call);

} // namespace BackendHttp
} // namespace Zolvan
