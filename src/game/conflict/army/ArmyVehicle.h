#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

enum class ArmyVehicleKind : uint8_t { Jeep, Truck, Armored };

/// Marks a vehicle whose seat admits only those whom its `ServiceVehicle` allows.
class ArmyVehicle final : public Component {
public:
    ArmyVehicleKind kind = ArmyVehicleKind::Jeep;
};

} // namespace Zolvan
