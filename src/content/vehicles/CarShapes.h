#pragma once

#include "content/vehicles/CarShape.h"

namespace Zolvan {

/// The bodies of the city's cars. They live as long as the program.
namespace CarShapes {

const CarShape& Sedan();
const CarShape& Suv();
const CarShape& Cabriolet();
const CarShape& Tank300();
const CarShape& RidaDevuzu();
const CarShape& VolnaTouring();
const CarShape& Ambulance();
const CarShape& FireEngine();
const CarShape& ArmyJeep();
const CarShape& ArmyTruck();
const CarShape& ArmoredCar();
const CarShape& HoverCar();

} // namespace CarShapes

} // namespace Zolvan
