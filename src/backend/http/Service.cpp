/*
 * Turns each HTTP request into a job for one of three thread pools, and its result or refusal into
 * a JSON reply. The constructor fills the route table, which stays unchanged afterwards, so the
 * server's thread and the workers read it without a lock. `Dispatch` runs on the server's thread,
 * where it only matches, checks and queues; `Answer` then parses the body and runs the call on a
 * worker. The calls for characters and work each open a Transaction of their own.
 */
#include "backend/http/Service.h"

#include "backend/Characters.h"
#include "backend/Refusal.h"
#include "backend/Secrets.h"
#include "backend/WorkExchange.h"
#include "backend/storage/Transaction.h"
#include "engine/core/Log.h"

namespace Zolvan::Backend {
namespace {

constexpr std::string_view StatePath = "/internal/characters/*/state";
constexpr std::string_view BoardPath = "/internal/work/*";

/// What stands in the path for the pattern's "*", if it has one. Nothing when they do not match.
std::optional<std::string_view> Match(std::string_view path, std::string_view pattern)
{
    const size_t star = pattern.find('*');
    // The empty text still counts as a match, since `Dispatch` only asks whether there is a value.
    if (star == pattern.npos)
        return path == pattern ? std::optional<std::string_view>("") : std::nullopt;
    if (!path.starts_with(pattern.substr(0, star)))
        return std::nullopt;
    // For "/internal/characters/abc/state" the star is at 21 and the next slash at 24, so the part
    // is "abc" and "/state" must equal the rest of the pattern. Without a further slash, `substr`
    // cuts the huge count down to the end of the path.
    const std::string_view part = path.substr(star, path.find('/', star) - star);
    if (path.substr(star + part.size()) != pattern.substr(star + 1))
        return std::nullopt;
    return part;
}

// Decides in `Dispatch` who needs the credential, who is still served after `Stop` and who can be
// a guest. A game server's route must therefore begin this way, and a player's must not.
bool IsForGameServers(std::string_view path)
{
    return path.starts_with("/internal/");
}

// `pattern` must be that of the route which `Dispatch` chose, or `value` throws.
std::string CharacterIn(const HttpServer::Request& request, std::string_view pattern)
{
    return Fields::CanonicalId(std::string(Match(request.path, pattern).value()));
}

std::string BearerToken(const HttpServer::Request& request)
{
    constexpr std::string_view scheme = "Bearer ";
    // A header that was not sent reads as empty and fails the same check as another scheme.
    const std::string header = request.Header("authorization");
    Require(header.starts_with(scheme), Status::Unauthorized, "a bearer token is needed");
    return header.substr(scheme.size());
}

HttpServer::Reply Refuse(const Refusal& refusal)
{
    return {refusal.status, refusal.Json()};
}

// Runs on a worker, whose jobs must not throw, so every standard exception ends here as a reply.
// The caller learns the reason for a Refusal; that of any other failure goes only to the log.
HttpServer::Reply Answer(const HttpServer::Request& request, const auto& call)
{
    try {
        // A GET has its body ignored and is parsed as an empty object, so that all calls share one
        // signature.
        const std::string_view body =
            request.method == "GET" ? std::string_view("{}") : request.body;
        return {Status::Ok, call(request, Fields::ParseObject(body)).dump()};
    } catch (const Refusal& refusal) {
        return Refuse(refusal);
    } catch (const std::exception& failure) {
        Log::Error("call failed: {}", failure.what());
        return Refuse({Status::Unavailable, "try again later"});
    }
}

} // namespace

// Members are built in the order of the header, so `settings` is there before those that read it.
// The pools are declared last and so destroyed first: their threads end while the routes, the
// database and the server that their jobs use still exist.
Service::Service(Settings chosen)
    : settings(std::move(chosen)), database(settings.databasePath),
      accounts(database, settings.clock),
      server(settings.http, std::bind_front(&Service::Dispatch, this),
             settings.databasePath + "-visited")
{
    // It would equal the empty text that stands for a missing "x-game-server" header.
    if (settings.serverCredential.empty())
        throw std::runtime_error("the game-server credential is empty");
    AddAccountCalls();
    AddGameServerCalls();
}

void Service::Stop()
{
    // Set first, so that players are already refused while the server waits for its guests. It is
    // atomic because `Stop` and `Dispatch` run on different threads.
    stopping = true;
    server.Stop();
}

void Service::AddAccountCalls()
{
    // Register and login go to the pool that bounds the memory for hashing: three threads of 64
    // MiB take 192 MiB at most.
    Add("POST", "/api/auth/register", passwords, [this](const Request&, Document body) {
        accounts.Register(Fields::Text(body, "login"), Fields::Text(body, "password"));
        return Document::object();
    });
    Add("POST", "/api/auth/login", passwords, [this](const Request&, Document body) {
        const Accounts::Session session =
            accounts.LogIn(Fields::Text(body, "login"), Fields::Text(body, "password"));
        return Document{{"accessToken", session.token}};
    });
    Add("POST", "/api/auth/game-ticket", players, [this](const Request& request, Document) {
        return Document{{"ticket", accounts.IssueTicket(BearerToken(request))}};
    });
    Add("POST", "/api/auth/logout", players, [this](const Request& request, Document) {
        accounts.LogOut(BearerToken(request));
        return Document::object();
    });
}

void Service::AddGameServerCalls()
{
    Add("POST", "/internal/game-tickets/consume", gameServers,
        [this](const Request&, Document body) {
            const Accounts::Identity identity =
                accounts.ConsumeTicket(Fields::Text(body, "ticket"));
            return Document{{"accountId", identity.account}, {"characterId", identity.character}};
        });

    // There is no Commit here, so `Load` has to be a pure read.
    Add("GET", StatePath, gameServers, [this](const Request& request, Document) {
        Transaction transaction(database);
        return Characters::Load(transaction, CharacterIn(request, StatePath));
    });
    Add("PUT", StatePath, gameServers, [this](const Request& request, Document body) {
        Transaction transaction(database);
        const int64_t version = Characters::Save(transaction, CharacterIn(request, StatePath),
                                                 std::move(body), settings.clock());
        // The new version is reported only after the commit, so a game server never hears of a
        // save that was not stored.
        transaction.Commit();
        return Document{{"version", version}};
    });

    Add("GET", BoardPath, gameServers, [this](const Request& request, Document) {
        Transaction transaction(database);
        Document board =
            WorkExchange(transaction, CharacterIn(request, BoardPath), settings.clock()).Board();
        // Though this is a GET, it commits, so that whatever WorkExchange writes while it makes
        // the board is kept.
        transaction.Commit();
        return board;
    });
    // This path also fits the pattern of the board; only the method tells the two apart.
    Add("POST", "/internal/work/action", gameServers, [this](const Request&, Document body) {
        Transaction transaction(database);
        WorkExchange(transaction, Fields::Id(body, "actor"), settings.clock())
            .Act(Fields::Text(body, "action"), Fields::Id(body, "order"),
                 Fields::Integer(body, "job"));
        transaction.Commit();
        return Document::object();
    });
}

// For the constructor only: queued jobs hold iterators into `routes`, which a later addition could
// invalidate. The two texts are kept as views, so they must outlive the service, as literals do.
void Service::Add(std::string_view method, std::string_view path, Workers& workers, Call call)
{
    routes.push_back({method, path, workers, std::move(call)});
}

// Every way out must call `respond` exactly once, either here or in the job.
void Service::Dispatch(Request request, HttpServer::Respond respond)
{
    // The first fitting route wins. A known path with another method is not found either.
    const auto route = std::ranges::find_if(routes, [&](const Route& each) {
        return each.method == request.method && Match(request.path, each.path);
    });
    if (route == routes.end())
        return respond(Refuse({Status::NotFound, "no such call"}));
    if (IsForGameServers(route->path) &&
        !Secrets::Equal(request.Header("x-game-server"), settings.serverCredential))
        return respond(Refuse({Status::Unauthorized, "the game-server credential is needed"}));
    if (stopping && !IsForGameServers(route->path))
        return respond(Refuse({Status::Unavailable, "the service is stopping"}));

    // Also with a refusal: whoever is refused one thing may have another to bring.
    if (IsForGameServers(route->path))
        respond = [respond, reached = request.Header("x-game-server-stays")](auto reply) {
            // Empty when the header was not sent, and then the caller does not count as a guest.
            reply.guestReached = reached;
            respond(std::move(reply));
        };

    // `respond` is copied, because it is needed again below when the queue is full.
    auto job = [route, respond, request = std::move(request)] {
        respond(Answer(request, route->call));
    };
    // `players` has one thread and 64 places: with one call running and 64 waiting, the next is
    // refused at once instead of holding up the server's thread.
    if (!route->workers.TryAdd(std::move(job)))
        respond(Refuse({Status::Unavailable, "too many calls at once"}));
}

} // namespace Zolvan::Backend
