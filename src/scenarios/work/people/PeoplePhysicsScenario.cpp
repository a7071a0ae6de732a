/*
 * Host and client act out two collisions together, one with a citizen and one between the two
 * players. The host picks the walker and announces its id; the client takes the id from
 * ZOLVAN_PHYSICS_NPC and waits until that citizen is loaded. Both pin it at the same point, and
 * the host then watches for the falls that the client causes by walking and running. The host
 * moves to the second spot only after everyone has recovered, and its arrival there is what starts
 * the client's second run.
 */
#include "engine/core/Environment.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Walker.h"
#include "game/characters/body/CharacterVisual.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/population/citizens/CitizenCollisionBody.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/shared/Layers.h"
#include "scenarios/work/WorkScenarios.h"
#include "scenarios/work/people/CitizenFixture.h"

namespace Zolvan {
namespace {

constexpr Vec3 PlayerCollisionPoint{-7, 0.12, -330};
/// Nearer than this to someone's centre, a walker would be inside them.
constexpr float ClosestApproach = 0.45f;
// Players and citizen are compared with this exactly, so even one point of damage fails the
// checks.
constexpr int FullHealth = 100;

bool Stumbles(const NetworkPlayer& someone)
{
    return someone.Require<NetworkCombat>().Stumbling();
}

bool Unhurt(const NetworkPlayer& someone)
{
    return someone.health->CurrentHealth() == FullHealth;
}

// Null for a citizen that has no CitizenCollisionBody.
Ref<CapsuleCollider> BodyOf(const Component& citizen)
{
    const auto body = citizen.Get<CitizenCollisionBody>();
    return body ? body->Body() : nullptr;
}

/// A client walks, and then runs, into a citizen and into the host's player.
class PeoplePhysicsScenario final : public WorkSmokeTest {
    Routine Scenario() override
    {
        Check(Physics::LayersCollide(Layers::CitizenBody, Layers::Player),
              "PEOPLE_COLLISION_LAYER_ACTIVE");
        co_await Travel(CollisionPoint + Vec3{-1, 0, -9});
        CheckScriptedCitizens();

        if (Hosts()) {
            npc = NearestWalker();
        } else {
            const int id = Environment::GetInt("ZOLVAN_PHYSICS_NPC").value();
            // The lookup below needs the citizen to be loaded on this side, so the wait comes
            // first.
            co_await Until([id] { return NpcActor::All().contains(id); }, "SAME_NPC_LOADED");
            npc = NpcActor::Find(id);
        }
        // The pin lives as long as this local, so it holds through either branch and the final
        // Leave.
        const auto frozen = FreezeFixture(*npc);

        if (Hosts()) {
            co_await Judge();
        } else {
            co_await BumpCitizen();
            co_await BumpPlayer(RemotePlayer());
        }
        co_await Leave(2);
    }

    void CheckScriptedCitizens()
    {
        const auto staff = Where(Objects::FindAll<AmbientCitizen>(),
                                 [](const AmbientCitizen& rig) { return !rig.Get<NpcActor>(); });
        const auto solid = [](const AmbientCitizen& rig) {
            return BodyOf(rig) && !BodyOf(rig)->IsTrigger();
        };
        // An empty list would prove nothing about the bodies, so finding no staff counts as a
        // failure.
        Check(!staff.empty() && Every(staff, solid), "SCRIPTED_STAFF_HAVE_SOLID_BODIES");
        // A hidden figure whose collider is still enabled would stop players at a spot that looks
        // empty.
        const auto invisibleWall = [](const AmbientCitizen& rig) {
            return !rig.visual->ActiveInHierarchy() && BodyOf(rig)->Enabled();
        };
        Check(!Some(staff, invisibleWall), "HIDDEN_STAFF_HAVE_NO_INVISIBLE_WALLS");
    }

    Routine Judge()
    {
        // The citizen visits the origin for a single Contact call, which must be refused there,
        // and is back at the collision point before its id is announced.
        npc->Object().SetPosition(Vec3::Zero);
        Check(!NpcSimulation::Contact(*npc, Own<NetworkCombat>(), Vec3::Forward, true),
              "PEACE_ZONE_REJECTS_COLLISION_FALL");
        npc->Object().SetPosition(CollisionPoint);
        Announce(fmt::format("PHYSICS_NPC {}", npc->stableId));
        co_await AwaitPlayers(2, "PHYSICS_CLIENT_JOINED", 150);

        co_await Until([this] { return npc->State().mood == NpcMood::Down; },
                       "SERVER_CONFIRMED_NPC_FALL", 100);
        co_await Until([this] { return Stumbles(*RemotePlayer()); },
                       "SERVER_CONFIRMED_PLAYER_FALL");
        Check(npc->Health() == FullHealth && Every(Players(), Unhurt), "ACCIDENT_HAS_NO_DAMAGE");
        // Nobody may still be stumbling when the second collision begins, or an old fall could be
        // taken for the new one.
        co_await Until([this] { return !npc->Down() && !Some(Players(), Stumbles); },
                       "HOST_SEES_RECOVERY", 12);

        // Arriving here releases the client, which waits until this player is within 1 m of the
        // spot.
        co_await Travel(PlayerCollisionPoint);
        co_await Until([this] { return Stumbles(*player); }, "SERVER_PLAYER_PAIR_FELL", 75);
        co_await AwaitPlayers(1, "PHYSICS_CLIENT_LEFT", 100);
    }

    Routine BumpCitizen()
    {
        co_await WalkInto(CollisionPoint, "SLOW_WALK_CANNOT_PASS_THROUGH_NPC");
        // The slow touch must leave both standing, so that the falls awaited below come from the
        // run.
        Check(!npc->Down() && !Stumbles(*player), "SLOW_TOUCH_DOES_NOT_KNOCK_DOWN");

        co_await RunInto(CollisionPoint);
        // One condition covers both, so the two falls must overlap on the client and not merely
        // happen one after the other.
        co_await Until([this] { return npc->Down() && Stumbles(*player); },
                       "CLIENT_RECEIVED_BOTH_FALLS", 4);
        Check(!Own<NetworkCombat>().Request(CombatAction::Punch), "FALL_BLOCKS_COMBAT_INPUT");
        Check(BodyOf(*npc)->Enabled(), "FALLEN_NPC_STILL_HAS_BODY");
        // The fall pose needs time to develop before its angle is measured.
        co_await Seconds(0.45);
        co_await EndOfFrame();
        const SceneObject& fallen = *npc->Rig()->visual;
        Check(Angle(fallen.LocalRotation(), Quat::Identity) > 50, "NPC_FALL_POSE_VISIBLE");
        // Below -0.5 the two up axes are more than 120 degrees apart, so the bodies lean opposite
        // ways; two upright figures would give 1.
        Check(Dot(fallen.Up(), Own<CharacterVisual>().Object().Up()) < -0.5f,
              "PEOPLE_FALL_AWAY_FROM_CONTACT");
        co_await Picture("crowd-fall", 0, 0.6);
        Check(Unhurt(*player) && npc->Health() == FullHealth, "CLIENT_HEALTH_UNCHANGED");
        co_await Until([this] { return !Stumbles(*player) && !npc->Down(); },
                       "BOTH_RECOVER_AUTOMATICALLY", 10);

        // Passes 1 m beside the citizen, from z = -302 to -297. Ending beyond -299 shows that the
        // player can move again and that nothing blocks the way round.
        co_await Travel(CollisionPoint + Vec3{-1, 0, -2});
        co_await WalkTo(CollisionPoint + Vec3{-1, 0, 3});
        Check(player->Position().z > CollisionPoint.z + 1, "CAN_WALK_AROUND_AFTER_COLLISION");
    }

    Routine BumpPlayer(Ref<NetworkPlayer> other)
    {
        co_await Until([&] { return Distance(other->Position(), PlayerCollisionPoint) < 1; },
                       "OBSERVER_READY_FOR_PLAYER_COLLISION");
        co_await WalkInto(PlayerCollisionPoint, "CANNOT_PASS_THROUGH_OTHER_PLAYER");
        Check(!Some(Players(), Stumbles), "SLOW_PLAYER_TOUCH_NO_FALL");

        co_await RunInto(PlayerCollisionPoint);
        co_await Until([&] { return Stumbles(*player) && Stumbles(*other); },
                       "CLIENT_SEES_PLAYER_PAIR_FALL", 4);
        co_await Until([this] { return !Some(Players(), Stumbles); }, "PLAYER_PAIR_RECOVERED", 6);
    }

    /// Walks 4 m from 3 m before the point, and checks that whoever stands there was in the way.
    Routine WalkInto(Vec3 point, std::string label)
    {
        co_await Travel(point + Vec3::Back * 3);
        co_await Seconds(0.5);
        // At 0.8 m/s for 5 s, an unhindered walker would get from z = -303 to -299 at the
        // citizen's point; the check demands that it stays short of -300.45.
        co_await Push(Vec3::Forward * 0.8f, 5);
        Check(player->Position().z < point.z - ClosestApproach, label);
    }

    // Runs at 4 m/s from 4 m before the point and stops as soon as the player stumbles. Three
    // seconds would cover about 12 m, so the time limit only ends a run that caused no fall, and
    // the caller's wait then reports it.
    Routine RunInto(Vec3 point)
    {
        co_await Travel(point + Vec3::Back * 4);
        co_await Seconds(0.5);
        for (const double end = Clock::Game() + 3; Clock::Game() < end && !Stumbles(*player);) {
            player->characterController->Move(Vec3::Forward * (4 * Clock::Delta()));
            co_await NextFrame();
        }
    }

    // Each side holds its own instance of the same citizen, matched by id.
    Ref<NpcActor> npc;
};

} // namespace

WorkSmokeTest& WorkScenarios::AddPeoplePhysics(SceneObject& object)
{
    return object.Add<PeoplePhysicsScenario>();
}

} // namespace Zolvan
