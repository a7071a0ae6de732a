#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Vec3.h"

#include <string_view>

namespace Zolvan {

/// The ground around the Kremlin, at any height, where nobody can be hurt, robbed or run over.
/// It reaches `Border` metres, plus the asker's own radius, beyond a fixed convex outline.
namespace KremlinPeaceZone {

inline constexpr std::string_view Notice = "Кремль · мирная зона";
inline constexpr float Border = 6;

/// A position that is not finite counts as inside, so that whatever is guarded is refused.
bool Contains(Vec3 position, float radius = 0);
/// Whether the straight path touches the zone.
bool Crosses(Vec3 from, Vec3 to, float radius = 0);
/// The nearest point a metre clear of the zone, at the position's height.
Vec3 Outside(Vec3 position, float radius = 0);

/// For a map without a Kremlin whose coordinates fall inside the outline: the zone does not apply
/// for as long as `map` exists.
void LiftWhileAlive(const Tracked& map);

} // namespace KremlinPeaceZone

} // namespace Zolvan
