/*
 * Puts the city's parked vehicles on the map as markers, not as vehicles. AddParkedVehicles first
 * gives the map a spawner with the sedan as its template, then walks the table and makes one
 * VehicleSpawnPoint for each row under a common parent. Another vehicle of a known template needs
 * only another row.
 */
#include "content/vehicles/ParkedVehicles.h"

#include "content/kit/Kit.h"
#include "content/vehicles/VehicleTemplates.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/characters/vehicles/VehicleSpawner.h"

namespace Zolvan {

namespace {

using namespace VehicleTemplates;

/// What a vehicle stands on while no player is near enough for its district to be loaded.
enum class Footing : uint8_t { Existing, Slab };

// A row may stop after the yaw: it then gets no slab, and a name made from its id.
struct Place {
    const char* stableId;
    std::string_view vehicle;
    Vec3 position;
    float yaw;
    Footing footing = Footing::Existing;
    const char* objectName = nullptr;
};

// No two rows share a `stableId`. Keep it so, as the marker carries it and the object's name is
// usually made from it, as in Parked_car-0.
constexpr Place Places[] = {
    {"car-0", Sedan, {-1.625, 0, -132}, 180},
    {"city-fleet-Motorcycle1", Motorcycle, {6716, -14, -1028}, 270},
    {"city-fleet-Motorcycle2", Motorcycle, {2540, -14, -3250}, 270},
    {"city-fleet-RidaDevuzu", RidaDevuzu, {38, 0, -440}, 90},
    {"city-fleet-Sedan1", Sedan, {16, 0, -404}, 180},
    {"city-fleet-Sedan2", Sedan, {-30, 0, -448}, 90},
    {"city-fleet-Sedan3", Sedan, {-72, 0, -452}, 180},
    {"city-fleet-Tank300", Tank300, {32, 0, -330}, 270},
    {"city-fleet-VolnaTouring", VolnaTouring, {94, 0, -440}, 270},
    {"growth-0", GreenSuv, {470, -14, 345}, 90},
    {"growth-1", SilverSuv, {1130, -14, -1170}, 90},
    {"growth-2", RedCabriolet, {2370, -14, 560}, 270},
    {"growth-3", MintCabriolet, {300, -14, 1620}, 90},
    {"jetski-0", JetSki, {665, -15.82, 580}, 0},
    {"jetski-1", JetSki, {680, -15.82, 580}, 0},
    {"moto-0", Motorcycle, {2.6, 0, -140}, 180},
    {"scooter-0", Scooter, {14.5, 0, -130.5}, 180},
    {"scooter-1", Scooter, {555, -14, 526}, 90, Footing::Slab},
    {"scooter-2", Scooter, {1075, -14, -1210}, 90, Footing::Slab},
    {"scooter-3", Scooter, {2400, -14, 640}, 270, Footing::Slab},
    {"service-fire", FireEngine, {40, 0, -272}, 90},
    {"service-medic", Ambulance, {40, 0, -280}, 90},
    {"service-police", PoliceCar, {40, 0, -288}, 90},
    {"taxi-0", YellowTaxi, {20.5, 0, -151}, 180, Footing::Existing, "ParkedTaxi0"},
    {"taxi-1", WhiteTaxi, {26, 0, -151}, 180, Footing::Existing, "ParkedTaxi1"},
    {"unit-north-0", ArmyJeep, {-3658, -14, 5590}, 0, Footing::Slab},
    {"unit-north-1", ArmyTruck, {-3646, -14, 5590}, 0, Footing::Slab},
    {"unit-north-2", ArmoredCar, {-3634, -14, 5590}, 0, Footing::Slab},
    {"unit-south-0", ArmyJeep, {4244, -14, -7332}, 0, Footing::Slab},
    {"unit-south-1", ArmyTruck, {4256, -14, -7332}, 0, Footing::Slab},
    {"unit-south-2", ArmoredCar, {4268, -14, -7332}, 0, Footing::Slab},
};

// The vehicles of a unit stand 12 m apart along x at yaw 0, which leaves 6 m between their slabs.
constexpr Vec3 SlabSize{6, 0.5f, 9};

} // namespace

void AddParkedVehicles(SceneObject& map)
{
    map.Add<VehicleSpawner>().vehicleTemplate = Resources::Require<ObjectTemplate>(Sedan);
    SceneObject& markers = map.CreateChild("ParkedVehicles");
    for (const Place& place : Places) {
        SceneObject& object = markers.CreateChild(
            place.objectName ? place.objectName : fmt::format("Parked_{}", place.stableId),
            place.position, Quat::FromYaw(place.yaw));
        auto& marker = object.Add<VehicleSpawnPoint>();
        marker.stableId = place.stableId;
        // A sedan's marker gets no override and leaves the choice to the spawner, so this test and
        // the spawner's template must name the same vehicle.
        if (place.vehicle != Sedan)
            marker.templateOverride = Resources::Require<ObjectTemplate>(place.vehicle);
        // The slab's centre lies half its thickness below the marker, so its top is level with it:
        // at y -14 it fills -14.5 to -14. As a child of the marker it turns with the yaw.
        if (place.footing == Footing::Slab)
            Kit::AddSolid(object, "ParkingSlab", Vec3::Down * (SlabSize.y / 2), SlabSize);
    }
}

} // namespace Zolvan
