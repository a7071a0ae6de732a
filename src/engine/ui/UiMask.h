#pragma once

#include "engine/ui/UiElement.h"

namespace Zolvan {

/// Clips the drawing and the hits of everything below its object to its rectangle.
class UiMask final : public UiElement {};

} // namespace Zolvan
