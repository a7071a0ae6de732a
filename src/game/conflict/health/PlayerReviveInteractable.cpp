/*
 * Offers help while the body's health is at 0 and revives it on the server. Changes of life state
 * are passed on as `StateChanged`.
 */
#include "game/conflict/health/PlayerReviveInteractable.h"

#include "game/conflict/health/NetworkHealth.h"
#include "game/session/interaction/PlayerInteractor.h"

namespace Zolvan {

bool PlayerReviveInteractable::IsAvailable() const
{
    return IsSpawned() && ActiveAndEnabled() && !health->IsAlive();
}

bool PlayerReviveInteractable::TryInteractOnServer(PlayerInteractor& player)
{
    // The revival comes last, so it happens only after the helper has passed the checks, including
    // that they are not the patient.
    return IsServer() && IsAvailable() && player.IsServer() && player.CanAct() &&
           player.NetObject() != NetObject() && player.CanReachOnServer(*this) &&
           health->ReviveOnServer();
}

void PlayerReviveInteractable::OnCreated()
{
    health->LifeStateChanged.Subscribe(*this, [this] { StateChanged.Raise(); });
}

} // namespace Zolvan
