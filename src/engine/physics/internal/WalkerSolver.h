#pragma once

#include "engine/physics/WalkerContacts.h"
#include "engine/physics/internal/ConvexPiece.h"

#include <BulletCollision/CollisionShapes/btCapsuleShape.h>

#include <optional>
#include <span>

namespace Zolvan {

/// Collide and slide for one move of an upright capsule among the pieces around it.
class WalkerSolver {
public:
    /// The gap kept to every surface, in metres.
    static constexpr double Skin = 0.005;
    /// Out of overlaps, in one move. Each takes it up to its radius further.
    static constexpr int MaximumPushes = 8;

    struct Build {
        double radius = 0;
        double height = 0;
        double stepHeight = 0;
        double walkableNormalY = 0; ///< Surfaces whose normal points less upward are walls.
    };

    struct State {
        btVector3 center;
        std::optional<double> groundHeight; ///< Of the contact that it stands on.
    };

    WalkerSolver(const Build& build, State& state, std::span<const ConvexPiece> pieces);

    WalkerContacts Move(const btVector3& displacement);

private:
    void LeaveOverlaps();
    void Rise(double height);
    void Advance(btVector3 stride, bool mayStep);
    bool StepOver(const btVector3& stride);
    void Descend(double depth);

    /// Passes through what is nearer than `clearance` already.
    std::optional<SweepHit> Sweep(const btVector3& from, const btVector3& move,
                                  double clearance = -BT_LARGE_FLOAT) const;
    /// Moves as far as possible and leaves the rest in `move`.
    std::optional<Separation> Travel(btVector3& move, double clearance = -BT_LARGE_FLOAT);
    bool Supports(const Separation& contact) const;
    double FootHeight() const;
    ConvexProbe ProbeAt(const btVector3& center) const;
    bool Near(const ConvexPiece& piece, const btVector3& from, const btVector3& to) const;

    Build build;
    State& state;
    std::span<const ConvexPiece> pieces;
    btCapsuleShape capsule;
    WalkerContacts contacts;
};

} // namespace Zolvan
