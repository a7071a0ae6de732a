/*
 * Goes from the player to the vehicle seat and its occupied visual, whose first child is the rig;
 * a break anywhere on the way yields null.
 */
#include "game/characters/appearance/DriverFigure.h"

#include "game/characters/vehicles/VehicleSeat.h"
#include "game/session/player/NetworkPlayer.h"

namespace Zolvan {

Ref<SceneObject> DriverFigureOf(const SceneObject& player)
{
    const Ref<NetworkPlayer> driver = player.Get<NetworkPlayer>();
    const Ref<VehicleSeat> seat = driver ? driver->VehicleSeat() : nullptr;
    if (!seat || !seat->occupiedVisual || seat->occupiedVisual->ChildCount() == 0)
        return nullptr;
    return seat->occupiedVisual->Child(0);
}

} // namespace Zolvan
