#pragma once

#include "engine/core/Ref.h"
#include "engine/net/NetworkTypes.h"

#include <cstddef>

namespace Zolvan {

class NetworkManager;
class NetworkObject;
class WireReader;
class WireWriter;

/// A reference to a network object that can travel in a record, a replicated value or a call.
/// It may arrive before its object: it reads as empty until the object is spawned here.
class NetworkRef {
public:
    NetworkRef() = default;
    NetworkRef(std::nullptr_t) {}
    NetworkRef(NetworkObject* object);
    NetworkRef(NetworkObject& object) : NetworkRef(&object) {}
    NetworkRef(const Ref<NetworkObject>& object);

    NetworkObject* Get() const;
    /// Throws when the reference is empty.
    NetworkObject* operator->() const;
    operator Ref<NetworkObject>() const;
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const NetworkRef& a, const NetworkRef& b) { return a.Get() == b.Get(); }

    void Write(WireWriter& writer) const;
    static NetworkRef Read(WireReader& reader);

private:
    mutable Ref<NetworkObject> object;
    /// Forgotten once the object is found, so that a later holder of the id is not mistaken for it.
    mutable int awaitedId = NoObjectId;
    Ref<NetworkManager> network;
};

} // namespace Zolvan
