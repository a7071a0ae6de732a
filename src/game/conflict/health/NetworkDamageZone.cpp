/*
 * Keeps a server-side list of the bodies inside a trigger box and damages them at a steady
 * interval. Enter and exit events maintain the list, grouping a body's colliders under its health
 * so that several colliders do not multiply the damage. The physics step first drops stale entries
 * and then hurts those that remain.
 */
#include "game/conflict/health/NetworkDamageZone.h"

#include "engine/physics/BoxCollider.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/shared/Layers.h"

#include <algorithm>

namespace Zolvan {

int NetworkDamageZone::TrackedColliders() const
{
    size_t count = 0;
    for (const Occupant& occupant : occupants)
        count += occupant.colliders.size();
    return static_cast<int>(count);
}

void NetworkDamageZone::OnCreated()
{
    volume = Require<BoxCollider>();
    volume->Entered.Subscribe(*this, &NetworkDamageZone::OnEntered);
    volume->Exited.Subscribe(*this, &NetworkDamageZone::OnExited);
}

void NetworkDamageZone::OnEntered(Collider& collider)
{
    // The place where a fallen player is offered help is far wider than the body.
    if (collider.Object().Layer() == Layers::Interactable)
        return;
    const Ref<NetworkHealth> health = collider.Object().GetInParents<NetworkHealth>();
    if (!IsServer() || !health || !health->IsSpawned())
        return;

    auto occupant = std::ranges::find(occupants, health, &Occupant::health);
    // The first damage falls a full interval after entry.
    if (occupant == occupants.end())
        occupant = occupants.insert(occupant, {health, {}, Clock::Game() + Interval()});
    // Removing it first keeps a collider that enters twice from being listed twice.
    std::erase(occupant->colliders, &collider);
    occupant->colliders.emplace_back(collider);
}

void NetworkDamageZone::OnExited(Collider& collider)
{
    for (Occupant& occupant : occupants)
        std::erase(occupant.colliders, &collider);
    std::erase_if(occupants, [](const Occupant& occupant) { return occupant.colliders.empty(); });
}

void NetworkDamageZone::OnPhysicsStep()
{
    // A collider that is destroyed, or moved this very frame, has raised no exit.
    const auto gone = [this](const Ref<Collider>& collider) {
        // The null test must come first, as the others dereference the collider.
        return !collider || !collider->ActiveAndEnabled() ||
               !collider->WorldBounds().Overlaps(volume->WorldBounds());
    };
    for (Occupant& occupant : occupants)
        std::erase_if(occupant.colliders, gone);
    std::erase_if(occupants, [](const Occupant& occupant) {
        // `Hurt` uses the health unchecked, so a body whose health is gone has to leave the list
        // here.
        return occupant.colliders.empty() || !occupant.health || !occupant.health->IsSpawned();
    });

    for (Occupant& occupant : occupants)
        Hurt(occupant);
}

void NetworkDamageZone::Hurt(Occupant& occupant)
{
    const double now = Clock::Game();
    // The schedule keeps moving while the body is unconscious, so a revived player has a full
    // interval before the next damage.
    if (!occupant.health->IsAlive())
        occupant.nextTick = now + Interval();
    if (now < occupant.nextTick)
        return;

    // Catches up after a long step: with an interval of 1, a tick due at 10 and now at 12.5, three
    // ticks are due and the next falls at 13.
    const double dueTicks = std::floor((now - occupant.nextTick) / Interval()) + 1;
    occupant.nextTick += dueTicks * Interval();
    occupant.health->ApplyDamageOnServer(Math::ToInt(dueTicks * std::max(damage, 1)));
}

double NetworkDamageZone::Interval() const
{
    // The lower bound also keeps `Hurt` from dividing by zero.
    return std::max(interval, 0.1f);
}

} // namespace Zolvan
