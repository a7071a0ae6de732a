#pragma once

#include <cstdint>

namespace Zolvan {

enum class LifestyleAction : uint8_t { Enter, Exit, Burger, Meal, Workout, CancelWorkout, Drink };

} // namespace Zolvan
