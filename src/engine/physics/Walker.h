#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/WalkerContacts.h"

#include <array>
#include <optional>
#include <vector>

namespace Zolvan {

struct ConvexPiece;

/// An upright capsule that moves its object only when told to: it slides along walls, climbs steps
/// and slopes and follows the ground down. To everything else it is an ordinary solid collider.
/// Placing its object by other means is a teleport. The object's scale must be 1.
///
/// A capsule that overlaps it from the arrival of one of them is no obstacle until they have
/// parted: people may arrive on one spot.
class Walker final : public Collider {
public:
    float stepHeight = 0.3f;
    float steepestSlope = 50; ///< Degrees; anything steeper is a wall.

    float Radius() const { return shape.radius; }
    void SetRadius(float value);
    float Height() const { return shape.height; }
    void SetHeight(float value);

    /// Does nothing while disabled. There is no gravity: the caller includes it.
    WalkerContacts Move(Vec3 displacement);

    /// Puts the object somewhere else, forgetting the ground that it stood on.
    void Teleport(Vec3 position);

    /// Whether the last move ended on something to stand on.
    bool Grounded() const { return groundHeight.has_value(); }

    ColliderShape Shape() const override { return shape; }

private:
    void OnDisabled() override;
    void SetAsideCompanions(std::vector<ConvexPiece>& pieces);

    CapsuleShape shape{0.3f, 1.8f};
    /// Far from the origin a float cannot hold a slow walk, so the true position is kept here for
    /// as long as the object stays where the last move left it.
    std::array<double, 3> precisePosition{};
    std::optional<Vec3> leftAt;
    std::optional<double> groundHeight;
    /// The capsules near it that were obstacles in the last move.
    std::vector<Ref<Collider>> apart;
};

} // namespace Zolvan
