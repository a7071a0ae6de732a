/*
 * The owner's client scans at intervals for a target, keeps it in `current` and shows its caption.
 * A key or button press scans afresh and sends the target's network object to the server. There
 * `HandleRequest` applies its own cooldown, and `TryUse` finds the interactable again and runs the
 * same `Reaches` test before letting it act. Both sides therefore share the rules on availability,
 * distance and obstruction, but nothing the client has concluded is relied on.
 */
#include "game/session/interaction/PlayerInteractor.h"

#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/characters/input/DesktopInput.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/health/PlayerReviveInteractable.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/interaction/IPlayerContextInteractable.h"
#include "game/session/interaction/IRideOffers.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/player/NetworkPlayer.h"

namespace Zolvan {
namespace {

Ref<IInteractable> UsableBehind(const Collider& collider)
{
    // The collider may sit on a child of the object that is usable.
    return collider.Object().GetInParents<IInteractable>();
}

const IPlayerContextInteractable* PerPlayer(const IInteractable& target)
{
    return dynamic_cast<const IPlayerContextInteractable*>(&target);
}

/// A player who needs no help must not hide what is behind them.
bool IsIdleHelpPoint(const Collider& collider)
{
    const auto help = UsableBehind(collider).As<PlayerReviveInteractable>();
    return collider.IsTrigger() && help && !help->IsAvailable();
}

} // namespace

bool PlayerInteractor::CanAct() const
{
    const Ref<NetworkCityRole> role = Get<NetworkCityRole>();
    // Without a health component nobody can act, while a missing role or player component does not
    // stand in the way.
    return IsSpawned() && health && health->IsAlive() && (!role || role->CanAct()) &&
           !(networkPlayer && networkPlayer->InTransport());
}

void PlayerInteractor::RequestInteraction()
{
    // `Ready` only looks at the cooldown; it starts further down, once there is something to ask
    // for. A press at nothing costs no wait.
    if (!IsOwner() || !ActiveAndEnabled() || !CanAct() || !localRequests.Ready())
        return;

    // The last timed scan may be a whole interval old, so the target is picked again at the moment
    // of the press.
    Scan();
    const Ref<IRideOffers> rides = Object().GetInChildren<IRideOffers>();
    if (!current || (rides && rides->OffersRide()))
        return;
    if (localRequests.TryStart(requestInterval))
        RequestServerRpc(current->InteractionTarget());
}

bool PlayerInteractor::CanReachOnServer(const IInteractable& target) const
{
    // Repeats `CanAct` as well, so a caller such as a pickup needs no other test of the player.
    return IsServer() && CanAct() && Reaches(target);
}

void PlayerInteractor::OnCreated()
{
    networkPlayer = Get<NetworkPlayer>();
    if (view)
        view->Pressed.Subscribe(*this, &PlayerInteractor::RequestInteraction);
}

void PlayerInteractor::OnEnabled()
{
    scans.Reset();
    localRequests.Reset();
}

void PlayerInteractor::OnDisabled()
{
    SetCurrent(nullptr);
}

void PlayerInteractor::OnFrame()
{
    if (!IsOwner() || !CanAct())
        return;
    if (scans.TryStart(scanInterval))
        Scan();
    if (DesktopInput::Pressed(Key::E))
        RequestInteraction();
}

void PlayerInteractor::OnServerStarted()
{
    serverRequests.Reset();
    acceptedRequests = 0;
    rejectedRequests = 0;
}

bool PlayerInteractor::IsAvailable(const IInteractable& target) const
{
    const IPlayerContextInteractable* perPlayer = PerPlayer(target);
    return target.IsAvailable() && (!perPlayer || perPlayer->IsAvailableFor(*this));
}

bool PlayerInteractor::Reaches(const IInteractable& target) const
{
    const Ref<NetworkObject> object = target.InteractionTarget();
    // Players carry interactables too, so their own object is ruled out.
    if (!object || object == NetObject() || !IsAvailable(target))
        return false;

    const Vec3 point = target.InteractionPositionFrom(InteractionOrigin());
    if (Distance(InteractionOrigin(), point) > interactionDistance)
        return false;
    // The line also stops at other interactables, not just walls. A hit is fine only on the
    // target's own network object or beneath it; no hit at all means a clear view.
    const auto hit =
        Physics::Linecast(InteractionOrigin(), point, obstructionMask | interactableMask);
    return !hit || hit->collider->Object().IsUnder(object->Object());
}

Ref<IInteractable> PlayerInteractor::PickAimedAt() const
{
    // One buffer serves every interactor, so nothing called from the loop may lead back into this
    // function.
    static std::vector<CastHit> hits;
    const Ray ray = localCamera->ViewportRay({0.5f, 0.5f});
    // Reach is measured from the chest, but the ray starts at the camera. With the camera 4 m
    // away, the ray is 6.5 m long; `Reaches` still holds the target to 2.5 m.
    const float length =
        Distance(localCamera->Position(), InteractionOrigin()) + interactionDistance;
    Physics::RaycastAll(ray.origin, ray.direction, length, hits, interactableMask | obstructionMask,
                        Triggers::Include);

    for (const CastHit& hit : hits) {
        const SceneObject& struck = hit.collider->Object();
        // The ray passes through the player's own body and idle help points. The first other hit
        // decides, so a wall yields null even with a usable object behind it. This needs the hits
        // ordered from near to far.
        if (struck.IsUnder(Object()) || IsIdleHelpPoint(*hit.collider))
            continue;
        const Ref<IInteractable> target = UsableBehind(*hit.collider);
        const bool usable = (interactableMask & LayerBit(struck.Layer())) != 0 && target;
        return usable && Reaches(*target) ? target : nullptr;
    }
    return nullptr;
}

Ref<IInteractable> PlayerInteractor::PickNearest(bool seatsOnly) const
{
    static std::vector<Ref<Collider>> nearby;
    Physics::OverlapSphere(InteractionOrigin(), interactionDistance, nearby,
                           interactableMask | obstructionMask, Triggers::Include);

    Ref<IInteractable> nearest;
    float nearestDistance = Math::Infinity;
    for (const Ref<Collider>& collider : nearby) {
        const Ref<IInteractable> target = UsableBehind(*collider);
        if (!target || (seatsOnly && !target.As<VehicleSeat>()))
            continue;
        const float distance =
            Distance(InteractionOrigin(), target->InteractionPositionFrom(InteractionOrigin()));
        // The cheap comparison comes first, so the line cast runs only for a candidate nearer than
        // the best so far.
        if (distance < nearestDistance && Reaches(*target)) {
            nearest = target;
            nearestDistance = distance;
        }
    }
    return nearest;
}

void PlayerInteractor::Scan()
{
    // From above there is nothing to aim with.
    const bool aims = !(networkPlayer && networkPlayer->TopDownEnabled());
    const Ref<IInteractable> aimedAt = aims ? PickAimedAt() : nullptr;
    // A player who aims but hits nothing usable is still offered a nearby seat, and only a seat.
    // In the top-down view the nearest usable object of any kind will do.
    SetCurrent(aimedAt ? aimedAt : PickNearest(aims));
}

void PlayerInteractor::SetCurrent(Ref<IInteractable> target)
{
    // The subscription moves only when the target does, so repeated scans do not subscribe twice.
    // The caption is refreshed regardless.
    if (target != current) {
        if (current)
            current->StateChanged.Unsubscribe(*this);
        current = std::move(target);
        if (current)
            current->StateChanged.Subscribe(*this, &PlayerInteractor::RefreshCaption);
    }
    RefreshCaption();
}

void PlayerInteractor::RefreshCaption()
{
    // `SetCurrent` unsubscribes and calls back here once with no target, which empties the view
    // and ends the recursion.
    if (current && !IsAvailable(*current))
        return SetCurrent(nullptr);
    if (!view)
        return;

    if (!current)
        view->Show({});
    else if (const IPlayerContextInteractable* perPlayer = PerPlayer(*current))
        view->Show(perPlayer->ActionTextFor(*this));
    else
        view->Show(current->ActionText());
}

void PlayerInteractor::HandleRequest(NetworkRef target)
{
    // The order matters: a player who cannot act does not start the cooldown, but a request that
    // fails in `TryUse` does. A second request 0.2 s after that is rejected without looking at its
    // target.
    const bool accepted =
        CanAct() && serverRequests.TryStart(requestInterval) && TryUse(target.Get());
    ++(accepted ? acceptedRequests : rejectedRequests);
}

bool PlayerInteractor::TryUse(NetworkObject* target)
{
    // The client chooses this reference, so it may name nothing, or an object that its connection
    // does not observe.
    if (!target || !target->IsServer() || !target->IsObservedBy(Owner()))
        return false;
    // Looks on the network object itself, so an interactable placed on a child can be picked by
    // the client but not used.
    const Ref<IInteractable> usable = target->Get<IInteractable>();
    return usable && Reaches(*usable) && usable->TryInteractOnServer(*this);
}

} // namespace Zolvan
