/*
 * Resolves a reference by id when it is first needed. `Read` stores only the id and the manager,
 * and `Get` looks the object up until it appears; the other accessors go through `Get`.
 */
#include "engine/net/NetworkRef.h"

#include "engine/net/NetworkManager.h"

namespace Zolvan {

NetworkRef::NetworkRef(NetworkObject* object) : object(object) {}

NetworkRef::NetworkRef(const Ref<NetworkObject>& object) : object(object) {}

NetworkObject* NetworkRef::Get() const
{
    if (awaitedId != NoObjectId && network) {
        object = network->Objects().Find(awaitedId);
        if (object)
            awaitedId = NoObjectId;
    }
    return object.Get();
}

NetworkObject* NetworkRef::operator->() const
{
    if (!Get())
        ThrowEmptyRef();
    return object.Get();
}

NetworkRef::operator Ref<NetworkObject>() const
{
    return Get();
}

void NetworkRef::Write(WireWriter& writer) const
{
    // A reference still waiting for its object passes on the awaited id, so it can be forwarded
    // unresolved.
    const int id = Get() ? object->Id() : awaitedId;
    writer.Signed(id);
    if (id != NoObjectId)
        writer.Bool(true);
}

NetworkRef NetworkRef::Read(WireReader& reader)
{
    NetworkRef reference;
    const int id = reader.Signed32();
    // The flag follows only a real id, as in `Write`; reading it otherwise would consume the next
    // field.
    if (id != NoObjectId && reader.Bool()) {
        reference.awaitedId = id;
        reference.network = reader.Network();
    }
    return reference;
}

} // namespace Zolvan
