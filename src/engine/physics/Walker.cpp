/*
 * Moves an upright capsule among the pieces around it. A move works out where the object stands,
 * gathers obstacles, lets the solver move the capsule and writes the result back. The precise
 * position, the ground height and the list of parted capsules carry over to the next move, unless
 * something else has placed the object since.
 */
#include "engine/physics/Walker.h"

#include "engine/physics/internal/BulletMath.h"
#include "engine/physics/internal/PhysicsWorld.h"
#include "engine/physics/internal/WalkerSolver.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace Zolvan {

void Walker::SetRadius(float value)
{
    shape.radius = value;
    ShapeChanged();
}

void Walker::SetHeight(float value)
{
    shape.height = value;
    ShapeChanged();
}

WalkerContacts Walker::Move(Vec3 displacement)
{
    const btVector3 move = ToBullet(displacement);
    if (!ActiveAndEnabled() || !std::isfinite(move.length2()))
        return {};

    SceneObject& object = Object();
    const btVector3 offset = ToBullet(object.Rotation() * Center());
    // Before the first move `leftAt` is empty and differs from every position, so that counts as a
    // teleport too.
    const bool teleported = leftAt != object.Position();
    // Near 100,000 m floats are about 0.008 m apart, so a step of 0.003 m would round away if it
    // started from the object's position.
    const btVector3 start =
        teleported ? ToBullet(object.Position())
                   : btVector3(precisePosition[0], precisePosition[1], precisePosition[2]);
    WalkerSolver::State state{start + offset, teleported ? std::nullopt : groundHeight};

    // Sliding may turn the move any way, and leaving an overlap adds to it.
    const double reach = move.length() + stepHeight + WalkerSolver::MaximumPushes * shape.radius;
    const SweptBox region{state.center, state.center,
                          btVector3(shape.radius, shape.height / 2, shape.radius) +
                              btVector3(reach, reach, reach)};
    PhysicsWorld& world = PhysicsWorld::Get();
    auto& pieces = world.Search(region, world.layerMatrix[object.Layer()], Triggers::Ignore);
    std::erase_if(pieces, [&](const ConvexPiece& piece) {
        return piece.collider == this || Proxy().Ignores(*piece.collider);
    });
    if (teleported)
        apart.clear();
    SetAsideCompanions(pieces);

    const WalkerSolver::Build build{shape.radius, shape.height, stepHeight,
                                    std::cos(btRadians(steepestSlope))};
    const WalkerContacts contacts = WalkerSolver(build, state, pieces).Move(move);

    const btVector3 end = state.center - offset;
    precisePosition = {end.x(), end.y(), end.z()};
    groundHeight = state.groundHeight;
    object.SetPosition(FromBullet(end));
    // Read back and not taken from `end`, so that the exact comparison in the next move sees the
    // same rounding.
    leftAt = object.Position();
    return contacts;
}

/// Each process sees the others' people a moment late. Two who pushed each other off one spot would
/// both go the same way, meet again, and never stop.
void Walker::SetAsideCompanions(std::vector<ConvexPiece>& pieces)
{
    const auto isPerson = [](const ConvexPiece& piece) {
        return piece.shape && piece.shape->getShapeType() == CAPSULE_SHAPE_PROXYTYPE;
    };
    const ConvexProbe probe{static_cast<const btConvexShape&>(*Proxy().shape), Proxy().placement};
    // An overlapping capsule is an obstacle only if the last move listed it in `apart`. One that
    // arrives on this spot is not listed, so it is dropped now and in later moves until it no
    // longer overlaps. Then it stays in `pieces`, enters `apart` and blocks the next move even if
    // it overlaps.
    std::erase_if(pieces, [&](const ConvexPiece& piece) {
        return isPerson(piece) && probe.Overlaps(piece) &&
               std::ranges::find(apart, piece.collider) == apart.end();
    });
    apart.clear();
    for (const ConvexPiece& piece : pieces)
        if (isPerson(piece))
            apart.emplace_back(piece.collider);
}

void Walker::Teleport(Vec3 position)
{
    const bool wasEnabled = Enabled();
    // Disabling is what forgets the ground height, by way of `OnDisabled`.
    SetEnabled(false);
    Object().SetPosition(position);
    SetEnabled(wasEnabled);
}

void Walker::OnDisabled()
{
    Collider::OnDisabled();
    groundHeight.reset();
}

} // namespace Zolvan
