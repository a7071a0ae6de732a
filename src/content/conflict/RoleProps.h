#pragma once

#include <memory>

namespace Zolvan {

class Mesh;

/// What the roles wear and carry, in the shared palette.
namespace RoleProps {

// In the frame of the rig's head.
const std::shared_ptr<Mesh>& PoliceCap();
const std::shared_ptr<Mesh>& FireHelmet();

// Hanging from a hand at the origin.
const std::shared_ptr<Mesh>& Extinguisher();
const std::shared_ptr<Mesh>& MedicalBag();
const std::shared_ptr<Mesh>& LootBag();

} // namespace RoleProps

} // namespace Zolvan
