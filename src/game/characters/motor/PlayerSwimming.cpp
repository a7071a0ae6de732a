/*
 * Decides each frame whether the player swims and turns level input into a swimmer's velocity.
 * Refresh sets the flag and the surface height; Velocity reads that height without checking the
 * flag, so it suits only a player found swimming.
 */
#include "game/characters/motor/PlayerSwimming.h"

#include "game/conflict/health/NetworkHealth.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/WaterSurface.h"

namespace Zolvan {

namespace {

/// Deeper than this under the surface, in metres, the feet leave the ground.
constexpr float WadingDepth = 0.45f;
constexpr float SwimSpeed = 2.05f;
constexpr float Buoyancy = 5; ///< Per second.
constexpr float FastestSink = 3;
constexpr float FastestRise = 5;

} // namespace

bool PlayerSwimming::InWater(const SceneObject& object)
{
    const auto swimmer = object.Get<PlayerSwimming>();
    return swimmer && swimmer->Swimming();
}

void PlayerSwimming::Refresh()
{
    swimming = false;
    if ((player && player->InTransport()) || (health && !health->IsAlive()))
        return;
    const auto level = WaterSurface::Deep(Position());
    if (!level || Position().y >= *level - WadingDepth)
        return;
    swimming = true;
    waterLevel = *level;
}

Vec3 PlayerSwimming::Velocity(Vec3 movement) const
{
    // The pull grows with the distance from floating depth: 0.2 m too low rises at 1 m/s, 1 m or
    // more at the cap of 5.
    const float rise = (waterLevel - WaterSurface::SwimmerDepth - Position().y) * Buoyancy;
    return movement * SwimSpeed + Vec3::Up * Math::Clamp(rise, -FastestSink, FastestRise);
}

void PlayerSwimming::OnCreated()
{
    player = Get<NetworkPlayer>();
    health = Get<NetworkHealth>();
}

} // namespace Zolvan
