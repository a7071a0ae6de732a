#include "hostile/CharacterStore.h"

#include "engine/core/Guid.h"
#include "engine/core/RecordJson.h"
#include "hostile/Verdict.h"

namespace Zolvan::Hostile {

CharacterStore::CharacterStore()
{
    backend.intercept = std::bind_front(&CharacterStore::Answer, this);
    setenv("ZOLVAN_BACKEND_URL", backend.Url().c_str(), 1);
}

std::string CharacterStore::Add(CharacterSnapshot character)
{
    const std::string id = character.characterId = Guid::New().ToString();
    characters[id] = std::move(character);
    return id;
}

std::optional<StandInBackend::Reply> CharacterStore::Answer(const StandInBackend::Request& request)
{
    using Reply = StandInBackend::Reply;
    for (auto& [id, character] : characters) {
        if (request.body["ticket"].AsString() == id)
            return Reply{200, Json::Object({{"accountId", id}, {"characterId", id}})};
        if (request.path != "/internal/characters/" + id + "/state")
            continue;
        if (request.method == "GET")
            return Reply{200, RecordJson::ToJson(character)};

        if (request.body["version"].AsInteger() != character.version ||
            !RecordJson::ReadInto(request.body, character) || !character.Valid())
            Fault("a save cannot be loaded again: " + request.body.ToString());
        character.work.reset();
        return Reply{200, Json::Object({{"version", ++character.version}})};
    }
    return std::nullopt;
}

} // namespace Zolvan::Hostile
