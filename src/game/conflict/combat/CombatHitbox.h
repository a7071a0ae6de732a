#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Lets attacks hit the trigger collider on its object. Solid colliders need no marker.
class CombatHitbox final : public Component {};

} // namespace Zolvan
