#pragma once

#include "engine/core/Vec3.h"

#include <array>

namespace Zolvan {

/// The prison and the two army bases.
namespace CivicLocations {

inline constexpr Vec3 NorthBase{-3631.81, -13.8, 5619.12};
inline constexpr Vec3 SouthBase{4270.4, -13.8, -7303.08};
inline constexpr Vec3 Prison{6693.77, -13.8, -933.28};
inline constexpr Vec3 Cell = Prison + Vec3{0, 0, 12};
inline constexpr Vec3 Release = Prison + Vec3{0, 0, -62};
inline constexpr Vec3 LegalDesk = Prison + Vec3{21, 0, -47};
inline constexpr Vec3 Recruit = NorthBase + Vec3{18, 0, -35};
inline constexpr Vec3 Supply = SouthBase + Vec3{18, 0, -35};
/// Where a patrol stands in turn, from the middle of a base.
inline constexpr std::array<Vec3, 3> Checkpoints{{{-40, 0, -12}, {20, 0, 10}, {0, 0, 43}}};

/// Metres within which one enrols at a desk, or takes an order there.
inline constexpr float DeskReach = 9;
/// Metres within which one hands in a delivery.
inline constexpr float HandInReach = 7;

inline bool InYard(Vec3 position)
{
    const Vec3 offset = position - Prison;
    return std::abs(offset.x) < 24 && offset.z > -18 && offset.z < 39 && std::abs(offset.y) < 8;
}

/// Lawyers work in the prison's grounds only.
inline bool InLegalQuarter(Vec3 position)
{
    return Distance(position, LegalDesk) < 70;
}

} // namespace CivicLocations

} // namespace Zolvan
