#pragma once

#include "engine/render/Material.h"

/// Jacket materials that the game knows by name or identity. Each is always the same object.
namespace Zolvan::Cloths {

enum class Service : uint8_t { Rescue, Police, Medic };

const std::shared_ptr<Material>& Uniform(Service service);
const std::shared_ptr<Material>& BaseJacket();
const std::shared_ptr<Material>& BurgundyJacket();
/// What street criminals wear.
const std::shared_ptr<Material>& StreetJacket();

/// A new woven material.
std::shared_ptr<Material> Fabric(std::string name, Color color);

} // namespace Zolvan::Cloths
