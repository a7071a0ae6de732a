#pragma once

#include "content/kit/Outlines.h"

#include <vector>

/// Ground that stays free of houses, trees and furniture, because citizens walk there, vehicles
/// wait there, or somebody's work or station is placed on it.
namespace Zolvan::Clearings {

/// Convex figures.
const std::vector<Outline>& All();

bool Touch(const Outline& figure);

} // namespace Zolvan::Clearings
