#pragma once

#include "engine/core/Event.h"
#include "engine/net/NetworkTypes.h"
#include "engine/scene/Component.h"

namespace Zolvan {

class NetworkManager;

/// Decides who may join. It sits on the manager's object; without one everybody is admitted.
/// Until its verdict a connection is heard only on the broadcasts open to `Senders::Anyone`.
class NetworkAuthenticator : public Component {
public:
    /// Raise it once for each connection. A fail disconnects after what is queued has been sent.
    Event<ConnectionPtr, bool> OnAuthenticationResult;

    /// Called once, before the manager's first server or client start.
    virtual void InitializeOnce(NetworkManager& network) = 0;
    /// Called on the server for every new connection.
    virtual void OnRemoteConnection(const ConnectionPtr& connection) = 0;
};

} // namespace Zolvan
