/*
 * Turns a save into JSON text, working on a copy so that the state kept for retries stays as it
 * was.
 */
#include "game/session/persistence/SaveSnapshot.h"

#include "engine/core/RecordJson.h"

namespace Zolvan {

std::string SaveSnapshot::ToJsonText() const
{
    // The backend expects a blank record where there is none.
    CharacterSnapshot whole = state;
    whole.profile = state.profile.value_or(CharacterProfile{});
    whole.work = state.work.value_or(WorkMutation{});

    const Json fields = RecordJson::ToJson(whole);
    Json body = Json::Object();
    for (const auto& [key, value] : fields.AsObject()) {
        if (key != "characterId" && key != "name" && key != "stateSchema")
            body.Set(key, value);
        // The id is added when the loop meets `version`; renaming that field would silently leave
        // it out.
        if (key == "version")
            body.Set("saveId", saveId);
    }
    return body.ToString();
}

} // namespace Zolvan
