/*
 * Moves one disturbed citizen through its moods, a tenth of a second at a time. Each Step lets the
 * current mood change the frame, derives the velocity from the distance covered and applies the
 * frame to the actor. Anger and flight end in returning; a fall leads through recovering to
 * flight, or straight to returning after a mere contact. Finish makes the citizen calm, which ends
 * the disturbance. Walking and sliding go through Move, which refuses steps that are blocked.
 */
#include "game/population/simulation/Disturbance.h"

#include "engine/physics/Physics.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/simulation/CrowdContacts.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/population/simulation/VehicleImpactMotion.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

/// Metres a step.
constexpr float ChasePace = 0.2f;
// At ten steps a second, chasing makes 2 m/s, fleeing 2.5 and going home 2.8, before injuries are
// counted.
constexpr float FleePace = 0.25f;
constexpr float HomePace = 0.28f;

constexpr float FarthestFromHome = 18;
// Compared with a squared length, so it means about 0.35 m.
constexpr float ArrivedSquared = 0.12f;
constexpr float HighestStep = 0.5f;

constexpr float PunchReach = 1.35f;
constexpr float PunchInterval = 1.1f;
constexpr int32_t PunchDamage = 7;

constexpr float LongestFlightSeconds = 3;
// Applied once a step: after five steps about a fifth of the slide is left.
constexpr float SlideKept = 0.72f;
constexpr float ShakenSeconds = 8;

} // namespace

Disturbance::Disturbance(NpcActor& citizen, bool byContact)
    : npc(citizen), frame{.id = citizen.stableId,
                          .health = NpcFrame::FullHealth,
                          .position = citizen.Position(),
                          .yaw = citizen.Object().Yaw()},
      contact(byContact), home(citizen.Position())
{
}

void Disturbance::Step(double now)
{
    if (!npc)
        return;

    // Taken before anything moves, because the velocity below is the whole change of this step.
    const Vec3 before = frame.position;
    // Finish sets the mood to calm, so the switch does nothing, yet the frame is still applied and
    // the actor learns that it is over.
    if (!npc->ActiveAndEnabled() || !npc->Scheduled() ||
        (!contact && KremlinPeaceZone::Contains(before)))
        Finish();

    switch (frame.mood) {
    case NpcMood::Angry:
    case NpcMood::Fleeing:
        // Must be asked before Chase or Flee, which both use the attacker without testing the
        // reference.
        if (LostInterest(now))
            frame.mood = NpcMood::Returning;
        else if (frame.mood == NpcMood::Angry)
            Chase(now);
        else
            Flee();
        break;
    case NpcMood::Down:
        Lie(now);
        break;
    case NpcMood::Recovering:
        if (now >= frame.until) {
            // The new time limits only the flight, through LostInterest; WalkHome does not look at
            // it.
            frame.mood = contact ? NpcMood::Returning : NpcMood::Fleeing;
            frame.until = now + ShakenSeconds;
        }
        break;
    case NpcMood::Yielding:
        // Time alone is not enough: while a player stands within a metre, the citizen goes on
        // yielding instead of walking back into them.
        if (now >= frame.until && !CrowdContacts::PlayerNear(frame.position))
            frame.mood = NpcMood::Returning;
        break;
    case NpcMood::Returning:
        WalkHome(now);
        break;
    case NpcMood::Calm:
        break;
    }
    frame.velocity = (frame.position - before) / StepSeconds;
    npc->Apply(frame);
}

bool Disturbance::LostInterest(double now) const
{
    if (now >= frame.until || !attacker || !attacker->IsSpawned())
        return true;
    return !attacker->Require<NetworkHealth>().IsAlive() ||
           Distance(frame.position, home) > FarthestFromHome ||
           KremlinPeaceZone::Contains(attacker->Position());
}

void Disturbance::Chase(double now)
{
    const Vec3 offset = TowardsAttacker();
    Face(offset);
    // Out of reach it only walks and within reach it only punches, so it stops 1.35 m away at
    // most. With injured arms it stands there facing the attacker.
    if (offset.Length() > PunchReach)
        Move(offset.Normalized() * (ChasePace * frame.injuries.WalkMultiplier()), false);
    else if (!frame.injuries.Arms() && now >= nextPunch)
        Punch(now);
}

void Disturbance::Punch(double now)
{
    const Vec3 target = attacker->Position();
    if (attacker->Require<NetworkPlayer>().InTransport() ||
        NpcSimulation::Blocked(frame.position, target) ||
        KremlinPeaceZone::Crosses(frame.position, target))
        return;

    // Set only once the punch is really thrown, so a blocked attempt costs no waiting and is tried
    // again on the next step. NpcActor times the raised fists by the strike.
    nextPunch = now + PunchInterval;
    frame.strike = now;
    if (attacker->Require<NetworkHealth>().ApplyDamageOnServer(PunchDamage))
        attacker->BroadcastNpcImpact(target + Vec3::Up, Vec3::Up, false, true);
}

void Disturbance::Flee()
{
    const Vec3 away = -TowardsAttacker();
    Face(away);
    Move(away.Normalized() * (FleePace * frame.injuries.WalkMultiplier()), false);
}

void Disturbance::Lie(double now)
{
    if (airborne) {
        airborne = !VehicleImpactMotion::Step(frame.position, frame.impulse, StepSeconds);
        // Ends a flight that never lands, three seconds after the impact, by putting the citizen
        // back where it was first disturbed.
        if (airborne && now - lastImpact > LongestFlightSeconds) {
            airborne = false;
            frame.position = home;
            frame.impulse = Vec3::Zero;
        }
    } else {
        // The slide slows down step by step: an impulse of 5 m/s moves it 0.5 m, the next step
        // 0.36 m.
        Move(frame.impulse.Flat() * StepSeconds, false);
        frame.impulse *= SlideKept;
    }

    // Nobody gets up in the air, even when the time has run out. The new time also tells NpcActor
    // how far getting up has come.
    if (!airborne && now >= frame.until) {
        frame.mood = NpcMood::Recovering;
        frame.injuries = {};
        frame.health = NpcFrame::FullHealth;
        frame.until = now + NpcFrame::GetUpSeconds;
    }
}

void Disturbance::WalkHome(double now)
{
    // The goal is where the route has the citizen now, not the place it left, so it rejoins its
    // route without falling behind. The clamp keeps the last step from overshooting.
    const Vec3 offset = npc->Rig()->PositionAt(now).position - frame.position;
    if (offset.LengthSquared() < ArrivedSquared) {
        Finish();
        return;
    }
    const Vec3 step = ClampLength(offset, HomePace * frame.injuries.WalkMultiplier());
    Face(step);
    // After a mere contact it may walk through the peace zone, or someone bumped into there could
    // not get back.
    Move(step, contact);
}

void Disturbance::Finish()
{
    frame.injuries = {};
    frame.health = NpcFrame::FullHealth;
    frame.mood = NpcMood::Calm;
}

Vec3 Disturbance::TowardsAttacker() const
{
    return (attacker->Position() - frame.position).Flat();
}

void Disturbance::Face(Vec3 direction)
{
    // A direction of almost no length has no usable yaw, so the old one stays.
    if (direction.LengthSquared() > 0.001f)
        frame.yaw = Math::Repeat(direction.Yaw(), 360);
}

/// Stays where it is when the step would meet a wall, a ledge or, unless `peaceful`, the peace
/// zone.
void Disturbance::Move(Vec3 step, bool peaceful)
{
    const Vec3 from = frame.position;
    const Vec3 to = from + step;
    if (!peaceful && KremlinPeaceZone::Crosses(from, to, VehicleImpactMotion::PeaceMargin))
        return;
    const LayerMask obstacles = Layers::Mask(Layers::Environment, Layers::Vehicle);
    // A blocked step is dropped whole, without sliding along the wall.
    if (Physics::SphereCast(from + Vec3::Up * 0.9f, 0.3f, step, step.Length(), obstacles))
        return;

    const auto ground =
        Physics::Raycast(to + Vec3::Up * 1.2f, Vec3::Down, 2.4f, Layers::Mask(Layers::Environment));
    // The ray finds ground up to 1.2 m above or below, but only a change of half a metre is
    // accepted, so stairs pass and ledges stop the citizen. Without ground there is no step.
    if (ground && std::abs(ground->point.y - from.y) <= HighestStep)
        frame.position = to.WithY(ground->point.y + VehicleImpactMotion::GroundClearance);
}

} // namespace Zolvan
