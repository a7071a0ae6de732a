/*
 * Plays the account service over HTTP from within the game's own frames. In each input phase Serve
 * accepts new callers, collects their bytes until Parse finds a whole request, notes it, answers
 * it and closes the socket. A sign-in goes from password to token, from token to ticket, and from
 * ticket to character id; the state route then loads or saves character. The sockets never block,
 * because waiting here would stop the frame loop that the client may depend on.
 */
#include "support/game/StandInBackend.h"

#include "engine/core/Clock.h"
#include "engine/core/Guid.h"
#include "engine/core/RecordJson.h"
#include "engine/core/Text.h"
#include "engine/scene/FrameLoop.h"

#include <arpa/inet.h>
#include <unistd.h>

namespace Zolvan {
namespace {

const std::string Token(64, 'a');

/// Empty until all of it has arrived.
std::optional<StandInBackend::Request> Parse(const std::string& text)
{
    const size_t headEnd = text.find("\r\n\r\n");
    if (headEnd == std::string::npos)
        return std::nullopt;

    const std::string head = text.substr(0, headEnd);
    const std::string body = text.substr(headEnd + 4);
    // A head without this header counts as a whole request once its blank line has come. With a
    // length of 20 and 12 bytes of body so far, the result is empty, and the caller's text is
    // parsed again from the start next time.
    constexpr std::string_view Length = "Content-Length: ";
    const size_t lengthAt = head.find(Length);
    if (lengthAt != std::string::npos &&
        body.size() < std::stoul(head.substr(lengthAt + Length.size())))
        return std::nullopt;

    // Only the first two words matter: "PUT /x HTTP/1.1" gives the method and the path. A body
    // that is missing or is no JSON becomes a default Json instead of an error.
    const std::vector<std::string> words = Text::Split(head, ' ');
    return {
        {words.at(0), words.at(1), head, Json::Parse(body).value_or(Json()), Clock::Unscaled()}};
}

} // namespace

StandInBackend::StandInBackend() : listener(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0))
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    // Port 0 lets bind choose a free port, so getsockname has to come after it.
    if (bind(listener, generic, size) || listen(listener, SOMAXCONN) ||
        getsockname(listener, generic, &size))
        throw std::runtime_error("the stand-in backend cannot listen");
    port = ntohs(address.sin_port);

    character.characterId = Guid::New().ToString();
    character.stateSchema = CharacterSnapshot::OldestSchema;
    character.items.emplace();
    FrameLoop::On(FramePhase::Input).Subscribe(*this, [this] { Serve(); });
}

StandInBackend::~StandInBackend()
{
    for (const auto& [socket, caller] : callers)
        close(socket);
    close(listener);
}

std::string StandInBackend::Url() const
{
    return fmt::format("http://127.0.0.1:{}", port);
}

std::string StandInBackend::IssueTicket()
{
    return *tickets.insert(Guid::New().ToCompactString()).first;
}

std::vector<StandInBackend::Request> StandInBackend::Requests(std::string_view part) const
{
    std::vector<Request> found = requests;
    std::erase_if(found, [part](const Request& request) {
        return !Text::Contains(request.method + " " + request.path, part);
    });
    return found;
}

void StandInBackend::Serve()
{
    // Descriptor numbers are reused and try_emplace keeps an existing entry, so an entry must be
    // erased in the same pass that closes its socket.
    for (int socket; (socket = accept4(listener, nullptr, nullptr, SOCK_NONBLOCK)) >= 0;)
        callers.try_emplace(socket);
    for (auto entry = callers.begin(); entry != callers.end();) {
        if (Serve(entry->first, entry->second)) {
            close(entry->first);
            entry = callers.erase(entry);
        } else {
            ++entry;
        }
    }
}

bool StandInBackend::Serve(int socket, Caller& caller)
{
    char block[4096];
    ssize_t count = 0;
    // The loop ends with 0 when the caller has closed its side, and with -1 when nothing more is
    // waiting yet.
    while ((count = recv(socket, block, sizeof block, 0)) > 0)
        caller.received.append(block, static_cast<size_t>(count));
    // Parsing stops after the first success, so a request that waits through many stalled frames
    // is noted once.
    if (!caller.request && (caller.request = Parse(caller.received)))
        requests.push_back(*caller.request);
    // A caller that hangs up before its answer is due is dropped. Otherwise it stays for the next
    // frame.
    if (!caller.request || stalled)
        return count == 0;

    // The answer is made only now, so a request held by stalled meets the intercept and character
    // of the moment it is released.
    const Reply reply = Answer(*caller.request);
    const std::string body = reply.body.ToString();
    const std::string text =
        fmt::format("HTTP/1.1 {} -\r\nConnection: close\r\nContent-Length: {}\r\n\r\n{}",
                    reply.status, body.size(), body);
    // Without MSG_NOSIGNAL, writing to a caller that has gone could end the whole test process
    // with SIGPIPE.
    send(socket, text.data(), text.size(), MSG_NOSIGNAL);
    return true;
}

StandInBackend::Reply StandInBackend::Answer(const Request& request)
{
    if (const std::optional<Reply> reply = intercept ? intercept(request) : std::nullopt)
        return *reply;

    const bool server = Text::Contains(request.head, std::string("X-Game-Server: ") + Credential);
    const std::string& path = request.path;
    if (path == "/api/auth/login" && request.body["password"].AsString() == Password)
        return {200, Json::Object({{"accessToken", Token}})};
    if (path == "/api/auth/game-ticket" && Text::Contains(request.head, "Bearer " + Token))
        return {200, Json::Object({{"ticket", IssueTicket()}})};
    // A login with a wrong password also falls through to here and gets 401, unless it carries the
    // server's credential.
    if (!server)
        return {401};

    if (path == "/internal/game-tickets/consume") {
        // Erasing is the check: a ticket that is unknown or already used removes nothing, so each
        // ticket works once.
        if (tickets.erase(request.body["ticket"].AsString()) == 0)
            return {401};
        return {200, Json::Object({{"accountId", character.characterId},
                                   {"characterId", character.characterId}})};
    }
    if (path == "/internal/characters/" + character.characterId + "/state")
        return request.method == "PUT" ? Store(request.body)
                                       : Reply{200, RecordJson::ToJson(character)};
    return {path.starts_with("/internal/work/") && request.method == "GET" ? 200 : 404};
}

StandInBackend::Reply StandInBackend::Store(const Json& body)
{
    // A save must name the version now held, and the reply gives the one that the next save must
    // name.
    if (body["version"].AsInteger() != character.version)
        return {409};
    // Into a blank, since a key that has become null must not keep its old value.
    CharacterSnapshot saved{.characterId = character.characterId,
                            .name = character.name,
                            .stateSchema = character.stateSchema};
    // The stored character is replaced only after this succeeds, so a refused body leaves it as it
    // was.
    if (!RecordJson::ReadInto(body, saved))
        return {400};
    character = std::move(saved);
    character.work.reset();
    return {200, Json::Object({{"version", ++character.version}})};
}

} // namespace Zolvan
