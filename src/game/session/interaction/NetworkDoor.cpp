/*
 * Flips a replicated open flag on the server and lets each peer turn its own hinge towards the
 * angle the flag implies. Starting on the network snaps the hinge there without a swing.
 */
#include "game/session/interaction/NetworkDoor.h"

#include "game/session/interaction/PlayerInteractor.h"

namespace Zolvan {

bool NetworkDoor::TryInteractOnServer(PlayerInteractor& player)
{
    // The cooldown comes last, so a refused player does not use it up.
    if (!IsServer() || !player.IsServer() || !player.CanAct() || !toggles.TryStart(cooldown))
        return false;
    isOpen.Set(!IsOpen());
    return true;
}

void NetworkDoor::OnCreated()
{
    closedRotation = hinge->LocalRotation();
}

void NetworkDoor::OnFrame()
{
    const Quat rotation = hinge->LocalRotation();
    const Quat target = TargetRotation();
    // At 180 degrees per second, a 90 degree swing takes half a second.
    if (IsSpawned() && rotation != target)
        hinge->SetLocalRotation(RotateTowards(rotation, target, degreesPerSecond * Clock::Delta()));
}

void NetworkDoor::OnServerStarted()
{
    toggles.Reset();
    isOpen.Set(false);
    Snap();
}

void NetworkDoor::OnClientStarted()
{
    Snap();
}

void NetworkDoor::OnNetworkStopped()
{
    if (hinge)
        hinge->SetLocalRotation(closedRotation);
}

Quat NetworkDoor::TargetRotation() const
{
    return closedRotation * Quat::FromYaw(IsOpen() ? openAngle : 0);
}

void NetworkDoor::Snap()
{
    hinge->SetLocalRotation(TargetRotation());
    StateChanged.Raise();
}

} // namespace Zolvan
