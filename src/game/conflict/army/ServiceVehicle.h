#pragma once

#include "engine/scene/Component.h"
#include "game/conflict/roles/CityRole.h"

namespace Zolvan {

class PlayerInteractor;
class Renderer;
class VehicleSeat;
class WorldText;

/// The flashing beacons and the lettering of a service's vehicle.
class ServiceVehicle final : public Component {
public:
    CityRole requiredRole = CityRole::Citizen;
    std::vector<Ref<Renderer>> beacons;

    /// The player has the role, and is free to drive.
    bool Allows(const Ref<const PlayerInteractor>& player) const;

private:
    void OnCreated() override;
    void OnFrame() override;

    Ref<VehicleSeat> seat;
    std::vector<Ref<WorldText>> markings;
};

} // namespace Zolvan
