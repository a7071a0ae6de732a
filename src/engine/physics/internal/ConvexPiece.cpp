/*
 * Measures how far a convex probe is from a piece, whether they overlap, and where a sweep or ray
 * first meets it. Separate asks Bullet's GJK for the nearest points; SeparationFrom and Overlaps
 * differ in whether they give it a depth solver, and Sweep repeats SeparationFrom along the way.
 * Rays at triangles and boxes are solved directly, while other shapes are swept with a sphere of
 * radius zero. Directions have to be unit vectors, because travel is compared with lengths.
 */
#include "engine/physics/internal/ConvexPiece.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpaPenetrationDepthSolver.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>

#include <algorithm>
#include <cmath>

namespace Zolvan {

namespace {

constexpr double Parallel = 1e-9;
constexpr double ArrivalTolerance = 1e-5;
constexpr double OverlapDepth = 1e-4;
constexpr int MaximumAdvances = 24;

/// Without a depth solver there is no result for shapes whose cores meet.
std::optional<Separation> Separate(const ConvexProbe& probe, const ConvexPiece& piece,
                                   btConvexPenetrationDepthSolver* depth)
{
    // The corners are already in world space, so a triangle's placement must stay the identity.
    // Zero margin makes the distance run to the face itself.
    std::optional<btTriangleShape> triangle;
    if (!piece.shape)
        triangle.emplace(piece.triangle[0], piece.triangle[1], piece.triangle[2]).setMargin(0);

    btVoronoiSimplexSolver simplex;
    // The default merges corners a centimetre apart, which shows as a bump on fine geometry.
    simplex.setEqualVertexThreshold(1e-12);
    btGjkPairDetector detector(&probe.shape, triangle ? &*triangle : piece.shape, &simplex, depth);
    btGjkPairDetector::ClosestPointInput input;
    input.m_transformA = probe.placement;
    input.m_transformB = piece.placement;
    btPointCollector result;
    detector.getClosestPoints(input, result, nullptr);
    if (!result.m_hasResult)
        return std::nullopt;
    return Separation{result.m_distance, result.m_normalOnBInWorld, result.m_pointInWorld};
}

// Solves for weights u and v along two edges and for the travel, and accepts either side of the
// face. For corners (0,0,0), (1,0,0), (0,0,1) and a ray straight down from (0.25, 2, 0.25), the
// determinant is -1, u and v are 0.25 and travel is 2.
std::optional<SweepHit> CastRayAtTriangle(const std::array<btVector3, 3>& corners,
                                          const btVector3& origin, const btVector3& direction,
                                          double length)
{
    constexpr double EdgeOverlap = 1e-7; // No ray slips between two neighbours.
    const btVector3 first = corners[1] - corners[0];
    const btVector3 second = corners[2] - corners[0];
    const btVector3 across = direction.cross(second);
    const double determinant = first.dot(across);
    // Near zero for a ray in the triangle's plane and for a triangle without area, so the normal
    // below has a length to be divided by.
    if (std::abs(determinant) < Parallel)
        return std::nullopt;

    const btVector3 offset = origin - corners[0];
    const btVector3 along = offset.cross(first);
    const double u = offset.dot(across) / determinant;
    const double v = direction.dot(along) / determinant;
    const double travel = second.dot(along) / determinant;
    if (u < -EdgeOverlap || v < -EdgeOverlap || u + v > 1 + EdgeOverlap || travel <= 0 ||
        travel > length)
        return std::nullopt;

    const btVector3 normal = first.cross(second).normalized();
    return SweepHit{travel,
                    {0, normal.dot(direction) < 0 ? normal : -normal, origin + direction * travel}};
}

// Cuts the ray by three pairs of faces in the box's own frame; it is inside from the last entry to
// the first exit. With half extent 1, start -3 and heading 1 on an axis, entry is at 2 and exit at
// 4.
std::optional<SweepHit> CastRayAtBox(const btBoxShape& box, const btTransform& placement,
                                     const btVector3& origin, const btVector3& direction,
                                     double length)
{
    const btVector3 half = box.getHalfExtentsWithMargin();
    const btVector3 start = placement.invXform(origin);
    const btVector3 heading = direction * placement.getBasis();
    double enter = -BT_LARGE_FLOAT;
    double leave = length;
    int face = 0;
    for (int axis = 0; axis < 3; ++axis) {
        if (std::abs(heading[axis]) < Parallel) {
            if (std::abs(start[axis]) > half[axis] + ArrivalTolerance)
                return std::nullopt;
            continue;
        }
        const double side = std::copysign(half[axis], heading[axis]);
        if (const double near = (-side - start[axis]) / heading[axis]; near > enter) {
            enter = near;
            face = axis;
        }
        leave = std::min(leave, (side - start[axis]) / heading[axis]);
    }
    // A negative entry means that the start is inside the box or past it. As `leave` began at
    // `length`, a box out of reach fails here too.
    if (enter < 0 || enter > leave)
        return std::nullopt;

    const btVector3 normal = placement.getBasis().getColumn(face);
    return SweepHit{enter, {0, heading[face] < 0 ? normal : -normal, origin + direction * enter}};
}

} // namespace

Separation ConvexProbe::SeparationFrom(const ConvexPiece& piece) const
{
    btGjkEpaPenetrationDepthSolver depth;
    // It fails only when the shapes' cores touch exactly.
    return Separate(*this, piece, &depth)
        .value_or(Separation{-shape.getMargin(), btVector3(0, 1, 0), placement.getOrigin()});
}

bool ConvexProbe::Overlaps(const ConvexPiece& piece) const
{
    // No result means that the cores meet, which is an overlap whatever its depth, so the costlier
    // depth solver is left out.
    const std::optional<Separation> separation = Separate(*this, piece, nullptr);
    return !separation || separation->distance < -OverlapDepth;
}

// The distance between two convex shapes is a convex function of the travel, so following its
// tangent never overshoots.
std::optional<SweepHit> ConvexProbe::Sweep(const ConvexPiece& piece, const btVector3& direction,
                                           double length, double gap) const
{
    ConvexProbe moved = *this;
    double travel = 0;
    for (int advance = 1;; ++advance) {
        const Separation contact = moved.SeparationFrom(piece);
        const double closing = -direction.dot(contact.normal);
        if (closing < Parallel)
            return std::nullopt;
        // A probe that starts within the gap and moves closer is a hit at travel 0. When the
        // advances run out, the place reached counts as the hit, which errs on the near side.
        if (contact.distance - gap < ArrivalTolerance || advance == MaximumAdvances)
            return SweepHit{travel, contact};

        // At 1 m from the gap and a closing of 0.5, the probe can travel 2 m before it arrives.
        travel += (contact.distance - gap) / closing;
        if (travel > length)
            return std::nullopt;
        moved.placement.setOrigin(placement.getOrigin() + direction * travel);
    }
}

std::optional<SweepHit> CastRay(const ConvexPiece& piece, const btVector3& origin,
                                const btVector3& direction, double length)
{
    if (!piece.shape)
        return CastRayAtTriangle(piece.triangle, origin, direction, length);
    if (piece.shape->getShapeType() == BOX_SHAPE_PROXYTYPE) {
        return CastRayAtBox(static_cast<const btBoxShape&>(*piece.shape), piece.placement, origin,
                            direction, length);
    }

    static const btSphereShape point(0);
    const ConvexProbe probe{point, btTransform(btMatrix3x3::getIdentity(), origin)};
    // Sweep alone would report a hit at travel 0 for a ray that starts inside and heads deeper.
    if (probe.SeparationFrom(piece).distance < 0)
        return std::nullopt;
    return probe.Sweep(piece, direction, length, 0);
}

} // namespace Zolvan
