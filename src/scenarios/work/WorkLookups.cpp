/*
 * Answers questions about texts, cars, meshes and materials for the work scenarios, reading the
 * scene without changing it. The material look-ups build on each other: AnyMaterial tests just
 * what ShownMaterials returns, so palette entries that no triangle uses cannot satisfy it.
 */
#include "scenarios/work/WorkLookups.h"

#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/army/ServiceVehicle.h"
#include "game/shared/Layers.h"

namespace Zolvan {

bool FitsBothWays(const UiText& text, float tolerance)
{
    return TextFits(text, tolerance) &&
           text.PreferredWidth() <= text.Require<UiRect>().Extent().x + tolerance;
}

bool ShowsWeapon(const SceneObject& character)
{
    return Some(character.GetAllInChildren<MeshRenderer>(),
                [](const MeshRenderer& part) { return part.Name() == "EquippedWeapon"; });
}

NetworkVehicle& FreeOrdinaryCar()
{
    return *Objects::FindFirst<NetworkVehicle>([](const NetworkVehicle& vehicle) {
        const VehiclePhysics& physics = *vehicle.Physics();
        // Cars that are driven, float, hover, run on two wheels or carry a ServiceVehicle
        // component are passed over.
        return !vehicle.Seat()->Driver() && !physics.hovercraft && !physics.watercraft &&
               !physics.twoWheeler && !vehicle.Get<ServiceVehicle>();
    });
}

std::optional<CastHit> CastAtWorld(Vec3 origin, Vec3 direction, float distance)
{
    return Physics::Raycast(origin, direction, distance, Layers::Mask(Layers::Environment));
}

MaterialList ShownMaterials(const MeshRenderer& renderer)
{
    MaterialList shown;
    const auto& parts = renderer.mesh->Data().submeshes;
    // The two lists may differ in length, so the shorter one bounds the loop. With three parts,
    // the second empty, and five materials, slots 0 and 2 are returned.
    for (size_t slot = 0; slot < std::min(parts.size(), renderer.materials.size()); ++slot)
        if (!parts[slot].empty() && renderer.materials[slot])
            shown.push_back(renderer.materials[slot]);
    return shown;
}

bool AnyMaterial(const MeshRenderer& renderer, bool (*holds)(const Material&))
{
    return std::ranges::any_of(ShownMaterials(renderer),
                               [holds](const auto& material) { return holds(*material); });
}

size_t TriangleCount(const DetailLevel& level)
{
    size_t triangles = 0;
    // Null entries and renderers without a MeshRenderer add nothing to the sum.
    for (const Ref<Renderer>& renderer : level.renderers)
        if (const auto part = renderer ? renderer->Get<MeshRenderer>() : nullptr)
            triangles += part->mesh->TriangleCount();
    return triangles;
}

} // namespace Zolvan
