#pragma once

#include "engine/physics/Physics.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include "scenarios/harness/Lookups.h"

/// What the work scenarios look for, beyond the harness's own look-ups.
namespace Zolvan {

class NetworkVehicle;

/// The predicate takes the component itself.
template <class T>
bool Some(const std::vector<Ref<T>>& items, const auto& holds)
{
    return !Where(items, holds).empty();
}

/// On active objects of all scenes.
template <class T>
std::vector<Ref<T>> AllNamed(std::string_view name)
{
    return Where(Objects::FindAll<T>(), [name](const T& found) { return found.Name() == name; });
}

/// The text fits its rectangle without being wrapped.
bool FitsBothWays(const UiText& text, float tolerance);

/// A mesh of the weapon in a character's hands is shown.
bool ShowsWeapon(const SceneObject& character);
/// The first car on wheels that nobody drives and no service owns. Throws when there is none.
NetworkVehicle& FreeOrdinaryCar();

/// A ray against the ground and the buildings.
std::optional<CastHit> CastAtWorld(Vec3 origin, Vec3 direction, float distance);

/// Those of the mesh's parts that have triangles: a mesh of the city lists the whole palette.
MaterialList ShownMaterials(const MeshRenderer& renderer);
bool AnyMaterial(const MeshRenderer& renderer, bool (*holds)(const Material&));
size_t TriangleCount(const DetailLevel& level);

} // namespace Zolvan
