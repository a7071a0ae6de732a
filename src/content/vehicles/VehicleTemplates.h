/*
 * Gives each vehicle's template name a constant, so that the code that registers a template and
 * the code that asks for it use the same key.
 */
#pragma once

#include <string_view>

namespace Zolvan {

/// The names under which the drivable vehicles are registered as `ObjectTemplate`s.
namespace VehicleTemplates {

constexpr std::string_view Sedan = "PF_Zolvan_Sedan";
constexpr std::string_view YellowTaxi = "PF_Zolvan_Taxi0";
constexpr std::string_view WhiteTaxi = "PF_Zolvan_Taxi1";
// The numbered names are liveries of one shape: both SUVs share their body and performance and
// differ only in paint.
constexpr std::string_view GreenSuv = "PF_Zolvan_SUV0";
constexpr std::string_view SilverSuv = "PF_Zolvan_SUV1";
constexpr std::string_view RedCabriolet = "PF_Zolvan_Cabriolet0";
constexpr std::string_view MintCabriolet = "PF_Zolvan_Cabriolet1";
constexpr std::string_view Tank300 = "PF_Zolvan_Tank300";
constexpr std::string_view RidaDevuzu = "PF_Zolvan_RidaDevuzu";
constexpr std::string_view VolnaTouring = "PF_Zolvan_VolnaTouring";
constexpr std::string_view PoliceCar = "PF_Zolvan_PoliceCar";
constexpr std::string_view Ambulance = "PF_Zolvan_Ambulance";
constexpr std::string_view FireEngine = "PF_Zolvan_FireEngine";
constexpr std::string_view ArmyJeep = "PF_Zolvan_ArmyJeep";
constexpr std::string_view ArmyTruck = "PF_Zolvan_ArmyTruck";
constexpr std::string_view ArmoredCar = "PF_Zolvan_ArmoredCar";
constexpr std::string_view Scooter = "PF_Zolvan_Scooter";
constexpr std::string_view Motorcycle = "PF_Zolvan_Motorcycle";
constexpr std::string_view JetSki = "PF_Zolvan_JetSki";
/// The city parks none.
constexpr std::string_view HoverCar = "PF_Zolvan_HoverCar";

} // namespace VehicleTemplates

// Registers all the names above, the hover car included. Call it before any of them is looked up;
// the vehicles themselves are built later, from the templates.
void RegisterVehicles();

} // namespace Zolvan
