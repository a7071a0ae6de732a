/*
 * Plays the backend for the characters of one input, in memory. Add() files a character under a
 * new id, and Answer() then serves the requests for admission, loading, saving and work that name
 * it. Saves are held to the rules of version and validity, so a bad one shows up at the moment it
 * is made. Work requests go through Act() to a single board with one active contract.
 */
#include "hostile/CharacterStore.h"

#include "engine/core/Clock.h"
#include "engine/core/Guid.h"
#include "engine/core/RecordJson.h"
#include "hostile/Verdict.h"

namespace Zolvan::Hostile {

CharacterStore::CharacterStore()
{
    // The callback holds this object's address, so the store must stay where it was built.
    backend.intercept = std::bind_front(&CharacterStore::Answer, this);
    setenv("ZOLVAN_BACKEND_URL", backend.Url().c_str(), 1);
    board.offers = {{.id = Guid().ToString(), .employer = "someone", .status = "open"}};
    board.credits = {{.id = Guid().ToString(), .kind = "pay", .amount = 40'000},
                     {.id = Guid::New().ToString(), .kind = "stock", .stock = 10}};
}

std::string CharacterStore::Add(CharacterSnapshot character)
{
    // The id goes into the character before the move, so the stored record and its key agree.
    const std::string id = character.characterId = Guid::New().ToString();
    characters[id] = std::move(character);
    return id;
}

std::optional<StandInBackend::Reply> CharacterStore::Answer(const StandInBackend::Request& request)
{
    using Reply = StandInBackend::Reply;
    // The action is carried out first, so that the board sent back below already shows its result.
    if (request.path == "/internal/work/action")
        Act(request.body);
    if (request.path.starts_with("/internal/work/")) {
        board.serverNow = Clock::UnixSeconds();
        return Reply{200, RecordJson::ToJson(board)};
    }

    for (auto& [id, character] : characters) {
        if (request.body["ticket"].AsString() == id)
            return Reply{200, Json::Object({{"accountId", id}, {"characterId", id}})};
        if (request.path != "/internal/characters/" + id + "/state")
            continue;
        if (request.method == "GET")
            return Reply{200, RecordJson::ToJson(character)};

        // Starts from the stored id and schema, and the request is read over them.
        CharacterSnapshot saved{.characterId = id, .stateSchema = character.stateSchema};
        if (!RecordJson::ReadInto(request.body, saved) || !saved.Valid())
            Fault("a save cannot be loaded again: " + request.body.ToString());
        // A save must carry the version last handed out. If 4 is stored, a save with 4 is accepted
        // and answered with 5, which the next one has to bring.
        if (saved.version != character.version)
            Fault("a save would be refused for its version");
        character = std::move(saved);
        // Work is dropped from the stored copy, so a later load does not return it.
        character.work.reset();
        return Reply{200, Json::Object({{"version", ++character.version}})};
    }
    // Requests that match no character are left to the backend itself.
    return std::nullopt;
}

void CharacterStore::Act(const Json& request)
{
    constexpr int ContractSeconds = 900;
    const std::string& action = request["action"].AsString();
    // A new contract replaces the current one without a check and expires 900 seconds from now.
    if (action == "npc" || action == "accept") {
        board.active = {.id = request["order"].AsString(),
                        .worker = request["actor"].AsString(),
                        .status = "accepted",
                        .job = int32_t(request["job"].AsInteger()),
                        .expires = Clock::UnixSeconds() + ContractSeconds};
    } else if (action == "pickup") {
        board.active.status = "picked";
        board.active.pickedAt = Clock::UnixSeconds();
    } else {
        // Any other action ends the contract.
        board.active = {};
    }
}

} // namespace Zolvan::Hostile
