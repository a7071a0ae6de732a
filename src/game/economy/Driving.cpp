/*
 * Finds the car that a player is driving and reads its speed regardless of direction.
 */
#include "game/economy/Driving.h"

#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/session/player/NetworkPlayer.h"

#include <cmath>

namespace Zolvan {

Ref<VehicleSeat> DrivenCarSeat(const NetworkPlayer& player)
{
    // A passenger has a seat as well, so the vehicle's driver must be this very player.
    const Ref<VehicleSeat>& seat = player.VehicleSeat();
    if (!seat || seat->Driver() != player.NetObject())
        return nullptr;
    const VehiclePhysics& vehicle = seat->Require<VehiclePhysics>();
    return vehicle.twoWheeler || vehicle.watercraft ? nullptr : seat;
}

float SpeedKph(const VehicleSeat& seat)
{
    return std::abs(seat.Require<VehiclePhysics>().SpeedKph());
}

} // namespace Zolvan
