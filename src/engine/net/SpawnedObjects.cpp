/*
 * Keeps a list in spawn order beside a map for lookup by id.
 */
#include "engine/net/SpawnedObjects.h"

namespace Zolvan {

Ref<NetworkObject> SpawnedObjects::Find(int id) const
{
    const auto found = byId.find(id);
    return found == byId.end() ? nullptr : found->second;
}

void SpawnedObjects::Add(NetworkObject& object)
{
    ordered.emplace_back(object);
    byId[object.Id()] = object;
}

void SpawnedObjects::Remove(NetworkObject& object)
{
    std::erase(ordered, &object);
    // The id must still be the one used in Add.
    byId.erase(object.Id());
}

} // namespace Zolvan
