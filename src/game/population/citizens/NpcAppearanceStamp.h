#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Marks a citizen whose look was authored.
class NpcAppearanceStamp final : public Component {};

} // namespace Zolvan
