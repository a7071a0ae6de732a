#pragma once

#include "engine/render/Mesh.h"

/// Shared meshes of unit size, centred on the origin, for markers and effects that code makes.
namespace Zolvan::Primitives {

std::shared_ptr<Mesh> Cube();
/// 1 across.
std::shared_ptr<Mesh> Sphere();
/// 1 across and 2 high.
std::shared_ptr<Mesh> Cylinder();
/// 1 across and 2 high.
std::shared_ptr<Mesh> Capsule();
/// In the xy plane, facing -z.
std::shared_ptr<Mesh> Quad();

} // namespace Zolvan::Primitives
