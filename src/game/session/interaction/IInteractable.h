#pragma once

#include "engine/core/Event.h"
#include "engine/core/Vec3.h"

#include <string>

namespace Zolvan {

class NetworkObject;
class PlayerInteractor;

/// Something a player can use. Implement it on a `NetworkComponent` that sits on the network
/// object itself.
class IInteractable {
public:
    /// Raise it when the availability or the caption may have changed.
    Event<> StateChanged;

    /// The point that reach is measured to.
    virtual Vec3 InteractionPosition() const = 0;
    /// The one for whoever reaches from there, when it can be used from more than one side.
    virtual Vec3 InteractionPositionFrom(Vec3 /*origin*/) const { return InteractionPosition(); }
    /// The caption of the interaction button; empty hides the button.
    virtual std::string ActionText() const = 0;
    virtual bool IsAvailable() const = 0;
    /// Performs the use. The interactor has already checked that the player is within reach.
    virtual bool TryInteractOnServer(PlayerInteractor& player) = 0;

    /// The object that a request names.
    Ref<NetworkObject> InteractionTarget() const;

protected:
    ~IInteractable() = default;
};

} // namespace Zolvan
