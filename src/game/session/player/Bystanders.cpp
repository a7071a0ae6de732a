/*
 * Keeps players from being put down inside one another. `BesideBystanders` picks a free spot near
 * the wanted one, and `MustMakeRoom` settles the case of two who already share it. Both rest on
 * `BystanderAt`.
 */
#include "game/session/player/Bystanders.h"

#include "engine/physics/Physics.h"
#include "engine/scene/Objects.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Reach.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

/// Nobody walks up to another any closer.
constexpr float BodyWidth = 0.6f;
constexpr float HighestStep = 0.3f;
constexpr float StandingStill = 0.1f;

} // namespace

Ref<NetworkPlayer> BystanderAt(Vec3 point, const NetworkPlayer& player, float room)
{
    return Objects::FindFirst<NetworkPlayer>([&](const NetworkPlayer& other) {
        return &other != &player && other.IsSpawned() && !other.InTransport() &&
               Distance(other.Position(), point) < room;
    });
}

Vec3 BesideBystanders(Vec3 place, const NetworkPlayer& player)
{
    // A spot aside must leave the default 0.9 m, more than the 0.6 m asked here, so a player moved
    // there is not at once too close again.
    if (!BystanderAt(place, player, BodyWidth))
        return place;
    // Nearer spots come first, and at each distance the sides before front and back, relative to
    // where the player faces.
    for (const float distance : {1.0f, 2.0f}) {
        for (const float turn : {90, -90, 45, -45, 135, -135, 0, 180}) {
            const Vec3 way = Quat::FromYaw(player.Object().Yaw() + turn) * Vec3::Forward;
            const auto aside = WorldChunkStreamer::TryStand(place + way * distance);
            // The height limit rejects another floor or a ledge, and the cast from 1 m up rejects
            // a spot behind a wall.
            if (aside && std::abs(aside->y - place.y) < HighestStep &&
                !Physics::SphereCast(place + Vec3::Up, 0.3f, way, distance, Reach::Walls) &&
                !BystanderAt(*aside, player))
                return *aside;
        }
    }
    // With all sixteen spots refused, sharing the place is accepted.
    return place;
}

// Comparing ids makes only one of a pair move: of players 4 and 7 on one spot, 4 gets true and 7
// false. A player who has already left the arrival point is not moved.
bool MustMakeRoom(Vec3 arrival, const NetworkPlayer& player)
{
    const Ref<NetworkPlayer> bystander = BystanderAt(arrival, player, BodyWidth);
    return bystander && bystander->ObjectId() > player.ObjectId() &&
           FlatDistance(player.Position(), arrival) < StandingStill;
}

} // namespace Zolvan
