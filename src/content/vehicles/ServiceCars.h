#pragma once

#include "content/vehicles/CarModel.h"
#include "game/conflict/roles/CityRole.h"

namespace Zolvan {

/// A police car, an ambulance or a fire engine, lettered and with its beacons.
struct ServiceCarModel {
    const CarShape& shape;
    CarModel car;
    std::vector<Ref<Renderer>> beacons;

    /// Throws for a role that has no such vehicle.
    static ServiceCarModel AddTo(SceneObject& root, CityRole role);
};

/// The roof sign and the chequered sides of a taxi.
void AddTaxiMarkings(SceneObject& root, const CarShape& shape);

} // namespace Zolvan
