/*
 * Flies a thrown body as a small sphere: Launch turns the vehicle's velocity into a starting one,
 * and Step moves it under gravity in short substeps until one of them lands.
 */
#include "game/population/simulation/VehicleImpactMotion.h"

#include "engine/physics/Physics.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/shared/Layers.h"

#include <algorithm>

namespace Zolvan::VehicleImpactMotion {
namespace {

constexpr float Gravity = 18;
constexpr float LongestSubstep = 0.02f;
constexpr float BodyRadius = 0.26f;
constexpr float BodyCenter = 0.3f;
constexpr float Skin = 0.015f;
constexpr float FloorNormalY = 0.65f;
constexpr float KeptOnLanding = 0.48f;
constexpr float KeptOnGlancing = 0.45f;

bool Substep(Vec3& position, Vec3& velocity, float seconds)
{
    velocity.y -= Gravity * seconds;
    // At the peace zone the body loses its motion along the ground and drops straight down.
    if (KremlinPeaceZone::Crosses(position, position + velocity * seconds, PeaceMargin))
        velocity = {0, velocity.y, 0};

    const Vec3 move = velocity * seconds;
    if (move.LengthSquared() <= 1e-8f)
        return false;
    const auto hit = Physics::SphereCast(position + Vec3::Up * BodyCenter, BodyRadius, move,
                                         move.Length() + Skin, Layers::Mask(Layers::Environment));
    if (!hit) {
        position += move;
        return false;
    }

    // Stops a skin's width short, so that the next cast does not start in the surface.
    position += move.Normalized() * std::max(0.0f, hit->distance - Skin);
    // Only a fairly level surface met while not rising counts as a landing. Otherwise the body
    // keeps 0.45 of its velocity along the surface and flies on.
    if (hit->normal.y > FloorNormalY && velocity.y <= 0) {
        position.y = hit->point.y + GroundClearance;
        velocity = velocity.Flat() * KeptOnLanding;
        return true;
    }
    velocity = ProjectOnPlane(velocity, hit->normal) * KeptOnGlancing;
    return false;
}

} // namespace

Vec3 Launch(Vec3 vehicleVelocity)
{
    const Vec3 flat = vehicleVelocity.Flat();
    // At 20 metres a second the body leaves with 12.4 along the ground and 6 upwards; at 30 both
    // limits apply, giving 13 and 7.
    return ClampLength(flat * 0.62f, 13).WithY(Math::Clamp(0.2f * flat.Length() + 2, 2.4f, 7));
}

bool Step(Vec3& position, Vec3& velocity, float seconds)
{
    // A step of 0.05 seconds becomes 3 equal substeps.
    const int substeps = std::max(1, Math::CeilToInt(seconds / LongestSubstep));
    for (int substep = 0; substep < substeps; ++substep) {
        if (Substep(position, velocity, seconds / static_cast<float>(substeps)))
            return true;
    }
    // A landed body has a vertical velocity of exactly 0, so one at the top of its flight is
    // nudged off that value.
    if (velocity.y == 0)
        velocity.y = -0.0001f;
    return false;
}

} // namespace Zolvan::VehicleImpactMotion
