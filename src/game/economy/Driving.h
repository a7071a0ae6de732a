#pragma once

#include "engine/core/Ref.h"

namespace Zolvan {

class NetworkPlayer;
class VehicleSeat;

/// The seat from which the player drives a car or a van; empty on foot, on two wheels or afloat.
Ref<VehicleSeat> DrivenCarSeat(const NetworkPlayer& player);

/// Of the seat's vehicle, forwards or backwards.
float SpeedKph(const VehicleSeat& seat);

} // namespace Zolvan
