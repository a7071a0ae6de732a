/*
 * Takes the file named by ZOLVAN_LAUNCH_FILE and sorts what it finds: no file is Nothing, anything
 * but a JSON object is Unreadable, and a session makes it Received.
 */
#include "engine/os/LaunchHandOff.h"

#include "engine/core/Environment.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"

namespace Zolvan {

LaunchHandOff LaunchHandOff::Take()
{
    LaunchHandOff handOff;
    const std::string path = Environment::Get("ZOLVAN_LAUNCH_FILE").value_or("");
    if (path.empty() || !Files::Exists(path))
        return handOff;

    const std::optional<Json> record = Json::Parse(Files::Take(path).value_or(""));
    if (!record || !record->IsObject()) {
        handOff.outcome = Outcome::Unreadable;
        return handOff;
    }
    handOff.session = (*record)["zolvan.session"].AsString();
    handOff.login = (*record)["zolvan.login"].AsString();
    handOff.expiresAt = (*record)["zolvan.expires"].AsInteger();
    // Received says no more than that a session was named; the expiry is not compared with the
    // clock here.
    handOff.outcome = handOff.session.empty() ? Outcome::Nothing : Outcome::Received;
    return handOff;
}

} // namespace Zolvan
