/*
 * Bends a vehicle's body meshes and moves its lamps to match its dents. The first dent makes Apply
 * copy the meshes and note where the lamps sit; each Apply then rebuilds the shape from the
 * originals, which are put back on destruction.
 */
#include "game/characters/vehicles/VehicleDeformation.h"

#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/vehicles/VehicleLighting.h"

namespace Zolvan {

void VehicleDeformation::Apply(const VehicleDents& dents)
{
    // An undented vehicle keeps its original meshes. Once copies exist, a total of 0 still passes
    // through below and restores the shape.
    if (parts.empty() && dents.Total() != 0) {
        CopyBodyMeshes();
        FindLamps();
    }
    for (const auto& [lamp, place] : lamps)
        lamp->SetPosition(Object().PointToWorld(place + dents.DisplacementAt(place)));

    for (const Part& part : parts) {
        const Mat4 toVehicle = part.renderer->Object().LocalToAncestor(Object());
        const Mat4 toMesh = toVehicle.Inverse();
        // Starting from the original points keeps repeated calls from deepening the same dent.
        const std::vector<Vec3>& source = part.original->Data().positions;
        MeshData& shape = part.dented->Edit();
        for (size_t index = 0; index < source.size(); ++index) {
            // Dents are measured in the vehicle's frame, so each point goes there and back.
            const Vec3 point = toVehicle.TransformPoint(source[index]);
            shape.positions[index] = toMesh.TransformPoint(point + dents.DisplacementAt(point));
        }
        shape.RecomputeNormals();
    }
}

void VehicleDeformation::CopyBodyMeshes()
{
    for (const auto& renderer : Object().GetAllInChildren<MeshRenderer>(Inactive::Include)) {
        if (!renderer->mesh || !renderer->Name().starts_with("Body_LOD"))
            continue;
        const auto dented = renderer->mesh->Copy(renderer->mesh->Name() + "_Dented");
        // The exchange puts the copy on the renderer and hands back the original to be kept.
        parts.push_back({renderer, std::exchange(renderer->mesh, dented), dented});
    }
}

void VehicleDeformation::FindLamps()
{
    const Ref<VehicleLighting> lighting = Get<VehicleLighting>();
    if (!lighting || parts.empty())
        return;
    for (const auto* end : {&lighting->front, &lighting->rear}) {
        for (const Ref<Renderer>& lamp : *end)
            lamps.push_back({lamp->Object(), Object().PointToLocal(lamp->Position())});
    }
}

void VehicleDeformation::OnDestroyed()
{
    for (const Part& part : parts) {
        if (part.renderer)
            part.renderer->mesh = part.original;
    }
}

} // namespace Zolvan
