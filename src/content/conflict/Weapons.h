#pragma once

#include <memory>

namespace Zolvan {

class Mesh;

/// The model of a weapon of the catalog, in the shared palette. Its origin is in the fist that
/// holds it; barrels point along +z and blades along +y.
const std::shared_ptr<Mesh>& WeaponMesh(int id);

/// The templates "Arsenal/Weapon3" to "Arsenal/Weapon10".
void RegisterWeapons();

} // namespace Zolvan
