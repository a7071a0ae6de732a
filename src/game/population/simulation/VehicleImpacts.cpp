/*
 * Gathers the people whom a driven vehicle overlaps or sweeps over in one physics step, and
 * strikes them. Step fixes the damage from the speed on entry, and Impact::Test hands each
 * collider to one of two paths: citizens go to NpcSimulation::Hit, while others with health are
 * hurt here. NpcSimulation guards citizens against repeated hits, and `recentHits` guards the
 * rest. The lists are shared by all vehicles, so steps must not overlap.
 */
#include "game/population/simulation/VehicleImpacts.h"

#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehiclePhysics.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"

#include <algorithm>

namespace Zolvan::VehicleImpacts {
namespace {

constexpr float SlowestImpact = 2;
constexpr float SpeedKept = 0.88f;
constexpr float PlayerHitInterval = 1;
constexpr float BoxHeight = 0.8f;
constexpr Vec3 TwoWheelerHalfSize{0.4, 1, 0.8};
constexpr Vec3 CarHalfSize{1, 1, 2.3};

// Not tied to a vehicle: a victim struck by one is spared by every other for the same interval.
struct RecentHit {
    Ref<NetworkHealth> victim;
    double at;
};

std::vector<RecentHit> recentHits;
std::vector<Ref<Collider>> touched;
std::vector<CastHit> swept;

/// One vehicle in one physics step.
struct Impact {
    NetworkCombat& driver;
    RigidBody& body;
    Vec3 center;
    int32_t damage;
    double now;

    bool Shielded(Vec3 point) const
    {
        return Physics::Linecast(center, point, Layers::Mask(Layers::Environment)).has_value();
    }

    bool Strike(NpcActor& npc, Vec3 point) const
    {
        // Cover is tested at the citizen's middle, not at the point of contact, which only serves
        // to place the injury.
        return !Shielded(npc.Position() + Vec3::Up * 0.9f) &&
               NpcSimulation::Hit(npc, driver, damage, body.Velocity(), true, point);
    }

    bool Strike(NetworkHealth& victim, Vec3 point) const
    {
        const Ref<NetworkPlayer> player = victim.Get<NetworkPlayer>();
        // Spares the driver, the dead and players riding in transport.
        if (&victim.Object() == &driver.Object() || !victim.IsAlive() ||
            (player && player->InTransport()))
            return false;
        // Step has already dropped the expired entries, so any entry left here is recent enough to
        // refuse the hit.
        if (std::ranges::any_of(recentHits,
                                [&](const RecentHit& hit) { return hit.victim == &victim; }))
            return false;
        if (KremlinPeaceZone::Crosses(center, victim.Position()) ||
            Shielded(victim.Position() + Vec3::Up * 0.5f))
            return false;
        // The interval and the offence follow only from a hit that was accepted; a refused one may
        // be tried again in the next step.
        if (!victim.ApplyImpactOnServer(damage, point, InjuryCause::Vehicle))
            return false;

        recentHits.push_back({victim, now});
        if (const Ref<NetworkCombat> combat = victim.Get<NetworkCombat>())
            combat->StumbleOnServer(body.Velocity());
        driver.BroadcastNpcImpact(point, body.Velocity(), true, true);
        driver.Require<NetworkCityRole>().RecordOffenceOnServer(GameOffence::Assault);
        return true;
    }

    void Test(const Collider& collider) const
    {
        const Vec3 point = collider.WorldBounds().ClosestPoint(center);
        const auto npc = collider.Object().GetInParents<NpcActor>();
        const auto victim = collider.Object().GetInParents<NetworkHealth>();
        // Every successful strike slows the vehicle: two of them take 20 metres a second to 17.6
        // and then about 15.5. The damage stays as it was, but the second victim is thrown with
        // the lower velocity.
        if (npc ? Strike(*npc, point) : victim && Strike(*victim, point))
            body.SetVelocity(body.Velocity() * SpeedKept);
    }
};

} // namespace

int32_t Damage(float speed)
{
    // 2 metres a second gives the least damage, 8; 5 gives 32, and from 13.5 upwards it is 100.
    return Math::Clamp(Math::RoundToInt((speed - 1) * 8), 8, 100);
}

void Step(NetworkVehicle& vehicle, double now)
{
    const auto driver = vehicle.Seat()->Driver();
    const Ref<NetworkCombat> attacker = driver ? driver->Get<NetworkCombat>() : nullptr;
    if (!vehicle.IsServer() || !attacker)
        return;

    RigidBody& body = *vehicle.Physics()->Body();
    const float speed = body.Velocity().Flat().Length();
    const Vec3 move = body.Velocity() * Clock::PhysicsStep;
    // The slowest impact is judged on horizontal speed, so a falling vehicle does not count as a
    // fast one. A move that would cross into the peace zone hurts nobody.
    if (speed < SlowestImpact || KremlinPeaceZone::Crosses(body.Position(), body.Position() + move,
                                                           vehicle.Physics()->PeaceRadius()))
        return;

    const Impact impact{*attacker, body, body.Position() + Vec3::Up * BoxHeight, Damage(speed),
                        now};
    const Vec3 halfSize = vehicle.Physics()->twoWheeler ? TwoWheelerHalfSize : CarHalfSize;
    const LayerMask people = Layers::Mask(Layers::Player);
    // The overlap finds people already inside the box, and the cast those along this step's move,
    // whom a fast vehicle could otherwise pass through.
    Physics::OverlapBox(impact.center, halfSize, body.Rotation(), touched, people,
                        Triggers::Include);
    Physics::BoxCastAll(impact.center, halfSize, body.Rotation(), move, move.Length(), swept,
                        people, Triggers::Include);
    // The same person may now be listed twice. That costs nothing extra, as a struck citizen is
    // already down and any other victim is in `recentHits`.
    for (const CastHit& hit : swept)
        touched.push_back(hit.collider);

    std::erase_if(recentHits,
                  [&](const RecentHit& hit) { return now - hit.at >= PlayerHitInterval; });
    for (const Ref<Collider>& collider : touched) {
        if (collider)
            impact.Test(*collider);
    }
}

void Reset()
{
    // A new session's clock may start lower; old entries would then have a negative age and go on
    // sparing their victims.
    recentHits.clear();
}

} // namespace Zolvan::VehicleImpacts
