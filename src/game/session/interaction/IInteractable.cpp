/*
 * Finds the network object that carries an interactable by cross-casting to `NetworkComponent`;
 * any other implementer yields null.
 */
#include "game/session/interaction/IInteractable.h"

#include "engine/net/NetworkComponent.h"

namespace Zolvan {

Ref<NetworkObject> IInteractable::InteractionTarget() const
{
    const auto* component = dynamic_cast<const NetworkComponent*>(this);
    return component ? component->NetObject() : nullptr;
}

} // namespace Zolvan
