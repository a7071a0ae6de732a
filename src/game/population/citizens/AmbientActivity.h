#pragma once

#include <cstdint>

namespace Zolvan {

/// What a citizen does. It selects the route's ramps, the footwork and the fixed pose.
enum class AmbientActivity : uint8_t { Walk, Scooter, Talk, Phone, Lounge, Dance, Guitar };

} // namespace Zolvan
