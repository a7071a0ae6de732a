#pragma once

#include "content/vehicles/VehicleTemplates.h"
#include "engine/core/Text.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "engine/scene/ObjectTemplate.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "scenarios/harness/Lookups.h"

/// Telling the city's vehicles apart.
namespace Zolvan {

/// The head of the road that leads south from the Kremlin. A sedan is parked next to it.
constexpr Vec3 SouthRoadStart{-1.625, 0, -126};

/// Those in the loaded scenes that the predicate accepts.
std::vector<Ref<NetworkVehicle>> Vehicles(const auto& accepts)
{
    return Where(Objects::FindAll<NetworkVehicle>(), accepts);
}

inline bool IsTwoWheeler(const NetworkVehicle& vehicle)
{
    return vehicle.Physics()->twoWheeler;
}

inline bool IsWatercraft(const NetworkVehicle& vehicle)
{
    return vehicle.Physics()->watercraft;
}

inline bool IsMotorcycle(const NetworkVehicle& vehicle)
{
    return Text::Contains(vehicle.Seat()->vehicleName, "Мотоцикл");
}

inline bool HasDriver(const NetworkVehicle& vehicle)
{
    return bool(vehicle.Seat()->Driver());
}

/// This process moves it by physics, not by what a server says.
inline bool IsSimulated(const NetworkVehicle& vehicle)
{
    return vehicle.Physics()->Simulates() || !vehicle.Physics()->Body()->IsKinematic();
}

inline bool HasEnabledWheel(const NetworkVehicle& vehicle)
{
    return !Where(AllBelow<Wheel>(vehicle.Object()), std::mem_fn(&Wheel::Enabled)).empty();
}

/// Those that this client has of one of the `VehicleTemplates`.
inline std::vector<Ref<NetworkVehicle>> SpawnedFrom(std::string_view templateName)
{
    return Vehicles([templateName](const NetworkVehicle& each) {
        return each.IsClient() && each.NetObject()->templateName == templateName;
    });
}

/// How many of that template the loaded map parks.
inline size_t AuthoredCount(std::string_view templateName)
{
    return std::ranges::count_if(Objects::FindAll<VehicleSpawnPoint>(), [&](const auto& marker) {
        const auto& chosen = marker->templateOverride;
        return templateName == (chosen ? chosen->Name() : VehicleTemplates::Sedan);
    });
}

/// The one that is parked by the south road.
inline Ref<NetworkVehicle> NearestMotorcycle()
{
    return Nearest(Vehicles(IsMotorcycle), {12, 0, -119});
}

} // namespace Zolvan
