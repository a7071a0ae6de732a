#pragma once

#include <BulletCollision/CollisionShapes/btConvexShape.h>
#include <LinearMath/btTransform.h>

#include <array>
#include <optional>

namespace Zolvan {

class Collider;

/// Bullet rounds the edges of boxes; by this little, in metres, a kerb is still a kerb.
constexpr double BoxEdgeRadius = 0.002;

/// The unit that all geometry is reduced to: a placed convex shape, or one triangle of a mesh.
struct ConvexPiece {
    Collider* collider = nullptr;
    const btConvexShape* shape = nullptr; ///< Null for a triangle.
    btTransform placement = btTransform::getIdentity();
    std::array<btVector3, 3> triangle; ///< World space.
    btVector3 low;                     ///< World bounds.
    btVector3 high;
};

/// Where two shapes are nearest.
struct Separation {
    double distance = 0; ///< Negative while they overlap.
    btVector3 normal;    ///< From the piece towards the probe.
    btVector3 point;     ///< On the piece.
};

/// Where a moving shape stops.
struct SweepHit {
    double travel = 0;
    Separation contact;
};

/// A convex shape that is tested against pieces.
struct ConvexProbe {
    const btConvexShape& shape;
    btTransform placement;

    Separation SeparationFrom(const ConvexPiece& piece) const;

    /// Shapes that merely touch, as a box standing on the ground does, do not overlap.
    bool Overlaps(const ConvexPiece& piece) const;

    /// Moves along the unit `direction` until `gap` is left. A piece that the probe is leaving or
    /// passing is no hit, however near it is.
    std::optional<SweepHit> Sweep(const ConvexPiece& piece, const btVector3& direction,
                                  double length, double gap) const;
};

/// Exact for boxes and triangles. A ray that starts inside the piece misses it.
std::optional<SweepHit> CastRay(const ConvexPiece& piece, const btVector3& origin,
                                const btVector3& direction, double length);

} // namespace Zolvan
