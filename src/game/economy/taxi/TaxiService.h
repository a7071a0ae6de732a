#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Marks a vehicle, beside its seat, as one that may take taxi orders.
class TaxiService final : public Component {};

} // namespace Zolvan
