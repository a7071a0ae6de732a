/*
 * Keeps the list of disturbed citizens, each entry pairing an actor with the frame that is
 * streamed for it. Provoke, Hit and Contact decide whether a citizen may be touched, enter it in
 * the list, and set its mood, timer and impulse, which Apply shows on the server at once. Tick
 * steps the entries and, less often, sends each player the frames near it; on a client Receive
 * applies those and calms everyone else. The state lives in one `simulation` object that outlasts
 * a session, so Reset has to empty it.
 */
#include "game/population/simulation/NpcSimulation.h"

#include "engine/net/NetworkClock.h"
#include "engine/net/NetworkManager.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Objects.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/simulation/CrowdContacts.h"
#include "game/population/simulation/Disturbance.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/simulation/VehicleImpactMotion.h"
#include "game/population/simulation/VehicleImpacts.h"
#include "game/shared/Layers.h"

#include <algorithm>

namespace Zolvan::NpcSimulation {
namespace {

constexpr float SendSeconds = 0.2f;
constexpr float StreamedWithin = 180;
/// Whole ticks add up to an interval only but for rounding.
constexpr float HalfTick = NetworkClock::TickSeconds / 2;

constexpr float ProvokeReach = 3.5f;
constexpr float FastestShove = 7;
constexpr float FastestTrip = 2;

constexpr float AlarmSeconds = 18;
constexpr float KnockOutSeconds = 8;
constexpr float MaimedSeconds = 30;
constexpr float TripSeconds = 2.6f;
constexpr float YieldSeconds = 0.4f;
constexpr float VehicleHitInterval = 1;
constexpr float TripInterval = 6;

struct Simulation {
    std::vector<Disturbance> disturbances;
    /// The players whose last list of frames was not empty.
    std::vector<Ref<NetworkCombat>> streamed;
    std::vector<NpcFrame> nearby;
    double nextStep = 0;
    double nextSend = 0;
};

Simulation simulation;

/// Null when the citizen is calm and no more can be disturbed.
Disturbance* Enter(NpcActor& npc, bool byContact)
{
    auto& all = simulation.disturbances;
    // An actor has at most one entry, and it is found even when the list is full. `byContact`
    // counts only for a new entry.
    const auto found =
        std::ranges::find_if(all, [&](const Disturbance& entry) { return entry.npc == &npc; });
    if (found != all.end())
        return &*found;
    if (all.size() >= MaximumDisturbed)
        return nullptr;
    // With the full maximum reserved, emplace_back never reallocates, so a pointer returned
    // earlier stays valid while other citizens enter. It does not survive the erase in StepAll.
    all.reserve(MaximumDisturbed);
    return &all.emplace_back(npc, byContact);
}

void FaceAgainst(NpcFrame& frame, Vec3 push)
{
    // Turns the citizen towards where the push came from. A push shorter than 0.1 along the ground
    // gives no usable direction, so the yaw stays as it was.
    if (push.Flat().LengthSquared() > 0.01f)
        frame.yaw = Math::Repeat((-push).Yaw(), 360);
}

void SetMood(NpcFrame& frame, NpcMood mood, float seconds)
{
    frame.mood = mood;
    frame.until = Now() + seconds;
}

bool Disturb(NpcActor& npc, NetworkCombat& attacker, int32_t damage, Vec3 impulse, bool vehicle,
             std::optional<Vec3> hitPoint, InjuryCause cause)
{
    Disturbance* entry = Enter(npc, false);
    if (!entry || (vehicle && Now() - entry->lastImpact < VehicleHitInterval))
        return false;
    if (vehicle)
        entry->lastImpact = Now();
    entry->attacker = attacker;
    // From here on Contact refuses this entry, so a mere bump cannot replace anger or flight with
    // a short yield.
    entry->contact = false;
    entry->airborne = vehicle;

    NpcFrame& frame = entry->frame;
    // Without a hit point the limb is looked up at a spot 0.18 to the side of the actor, 0.5 up
    // for a vehicle and 1.2 up for anything else.
    const Vec3 point =
        hitPoint.value_or(npc.Object().WorldPose().ToWorld({0.18, vehicle ? 0.5 : 1.2, 0}));
    frame.injuries = frame.injuries.Hit(LimbInjury::Locate(npc.Object(), point), damage,
                                        vehicle ? InjuryCause::Vehicle : cause);
    // A severed limb empties the health whatever the damage. From health 100, a hit of 30 leaves
    // 70 and the citizen on its feet, but with a limb lost it leaves 0 and 30 seconds down instead
    // of 8.
    const bool maimed = frame.injuries.severed != 0;
    frame.health = maimed ? 0 : std::max(0, frame.health - damage);
    frame.impulse =
        vehicle ? VehicleImpactMotion::Launch(impulse) : ClampLength(impulse.Flat(), FastestShove);
    if (vehicle)
        FaceAgainst(frame, impulse);

    // A vehicle knocks the citizen down even with health left; any other hit does so only at 0.
    if (vehicle || frame.health == 0)
        SetMood(frame, NpcMood::Down, maimed ? MaimedSeconds : KnockOutSeconds);
    else
        SetMood(frame, npc.bold ? NpcMood::Angry : NpcMood::Fleeing, AlarmSeconds);
    npc.Apply(frame);

    if (vehicle)
        attacker.BroadcastNpcImpact(npc.Position() + Vec3::Up * 0.9f, impulse, true,
                                    !npc.Get<RobotCitizen>());
    return true;
}

void CalmAllBut(std::span<const NpcFrame> frames)
{
    for (const auto& [id, actor] : NpcActor::All()) {
        // The default position in this frame does no harm, because a calm citizen is placed by its
        // route.
        if (actor->Active() && std::ranges::count(frames, id, &NpcFrame::id) == 0)
            actor->Apply({.id = id, .health = NpcFrame::FullHealth});
    }
}

void StepAll(double now)
{
    CrowdContacts::Tick(now);
    for (Disturbance& entry : simulation.disturbances)
        entry.Step(now);
    // Erasing shifts the later entries, so it waits until the loop over them is done.
    std::erase_if(simulation.disturbances, [](const Disturbance& entry) { return entry.Over(); });
}

/// A player with nobody disturbed around gets one empty list, and then nothing.
void Stream(NetworkCombat& player)
{
    simulation.nearby.clear();
    for (const Disturbance& entry : simulation.disturbances) {
        if (Distance(entry.frame.position, player.Position()) < StreamedWithin)
            simulation.nearby.push_back(entry.frame);
    }

    // The erase both asks whether the last list had frames and forgets the player, who is put back
    // only if this one has some too. The single empty list matters: without it the client would go
    // on showing its last frames, since it calms citizens only when a list arrives.
    const bool hadAny = std::erase(simulation.streamed, &player) > 0;
    if (!simulation.nearby.empty())
        simulation.streamed.emplace_back(player);
    if (hadAny || !simulation.nearby.empty())
        player.SendNpcFrames(player.Owner(), simulation.nearby);
}

} // namespace

double Now()
{
    return NetworkClock::Available() ? NetworkClock::TickTime() : Clock::Unscaled();
}

bool RunsHere()
{
    const Ref<NetworkManager> network = NetworkManager::Active();
    return network && network->Server().Started();
}

void Reset()
{
    CalmAllBut({});
    simulation = {};
    CrowdContacts::Reset();
    VehicleImpacts::Reset();
}

bool Allowed(const NpcActor& npc, Vec3 source)
{
    return npc.Scheduled() && !npc.Down() && !KremlinPeaceZone::Crosses(source, npc.Position());
}

bool Blocked(Vec3 from, Vec3 to)
{
    // Both ends are raised by one unit, so that the line does not run along the ground and hit it.
    return Physics::Linecast(from + Vec3::Up, to + Vec3::Up,
                             Layers::Mask(Layers::Environment, Layers::Vehicle))
        .has_value();
}

bool Provoke(NetworkCombat& attacker, int32_t id)
{
    const Ref<NpcActor> npc = NpcActor::Find(id);
    const Ref<NetworkCityRole> role = attacker.Get<NetworkCityRole>();
    if (!attacker.IsServer() || !npc || !role || !role->CanFight())
        return false;

    // The caller supplies only an id; reach, peace zone and line of sight are measured from the
    // positions this server holds.
    const Vec3 source = attacker.Position();
    if (!Allowed(*npc, source) || Distance(source, npc->Position()) > ProvokeReach ||
        Blocked(source, npc->Position()))
        return false;
    // No damage and no impulse, so with health left only the mood changes: a bold citizen turns
    // angry, another flees.
    return Disturb(*npc, attacker, 0, Vec3::Zero, false, std::nullopt, InjuryCause::Blunt);
}

bool Hit(NpcActor& npc, NetworkCombat& attacker, int32_t damage, Vec3 impulse, bool vehicle,
         std::optional<Vec3> hitPoint, InjuryCause cause)
{
    // Damage of 0 or less is refused, as a negative amount would add health in Disturb.
    if (!RunsHere() || damage <= 0 || !Allowed(npc, attacker.Position()))
        return false;
    return Disturb(npc, attacker, damage, impulse, vehicle, hitPoint, cause);
}

bool Contact(NpcActor& npc, NetworkCombat& source, Vec3 impulse, bool fall)
{
    if (!source.IsServer() || !npc.Scheduled() || npc.Down())
        return false;
    // Only a fall respects the peace zone; stepping aside is allowed across its border.
    if (fall && KremlinPeaceZone::Crosses(source.Position(), npc.Position()))
        return false;
    Disturbance* entry = Enter(npc, true);
    // Entries that Disturb has touched are left alone. A citizen can trip once in 6 seconds, but
    // may still yield in between.
    if (!entry || !entry->contact || (fall && Now() - entry->lastImpact < TripInterval))
        return false;

    NpcFrame& frame = entry->frame;
    if (fall) {
        entry->lastImpact = Now();
        FaceAgainst(frame, impulse);
    }
    // A trip costs no health, and each further bump starts the 0.4 seconds of yielding afresh.
    SetMood(frame, fall ? NpcMood::Down : NpcMood::Yielding, fall ? TripSeconds : YieldSeconds);
    frame.impulse = fall ? ClampLength(impulse, FastestTrip) : Vec3::Zero;
    frame.velocity = Vec3::Zero;
    npc.Apply(frame);
    return true;
}

void VehicleStep(NetworkVehicle& vehicle)
{
    VehicleImpacts::Step(vehicle, Now());
}

void Tick(NetworkCombat& relay)
{
    if (!relay.IsServer())
        return;
    const double now = Now();
    // The first player to call in a due tick moves `nextStep` on, and the others return here. Half
    // a tick of slack keeps a rounding error, such as 9.9999 against 10, from delaying the step by
    // a whole tick.
    if (now + HalfTick < simulation.nextStep)
        return;
    // Counted from now and not from the missed time, so a stall is followed by one step and not by
    // a burst of them.
    simulation.nextStep = now + Disturbance::StepSeconds;
    StepAll(now);

    // Reached only after a step, so what is sent has just been simulated.
    if (now + HalfTick < simulation.nextSend)
        return;
    simulation.nextSend = now + SendSeconds;
    std::erase(simulation.streamed, nullptr);
    for (NetworkCombat& player : Objects::Each<NetworkCombat>()) {
        if (player.HasActiveOwner())
            Stream(player);
    }
}

void Receive(std::span<const NpcFrame> frames)
{
    // Where the server runs, its own entries already drive the actors, and a list cut off at 180
    // metres would calm the citizens beyond.
    if (RunsHere())
        return;
    CalmAllBut(frames);
    for (const NpcFrame& frame : frames) {
        if (const Ref<NpcActor> actor = NpcActor::Find(frame.id))
            actor->Apply(frame);
    }
}

} // namespace Zolvan::NpcSimulation
