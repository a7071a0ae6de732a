/*
 * Samples every spawned player once a tick, works out how fast each one walks, and makes those who
 * collide fast enough fall. Tick first drops samples of players who are gone, then refreshes the
 * rest and tests them against citizens, and last tests the players against each other. The samples
 * are shared state: PlayerNear answers from them, so its positions are those of the latest tick,
 * and Reset forgets them all.
 */
#include "game/population/simulation/CrowdContacts.h"

#include "engine/net/NetworkClock.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Walker.h"
#include "engine/scene/Objects.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/CitizenCollisionBody.h"
#include "game/population/simulation/Disturbance.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"

#include <algorithm>

namespace Zolvan::CrowdContacts {
namespace {

/// A faster player was carried or teleported.
constexpr float FastestOnFoot = 8;
constexpr float SameLevel = 0.6f;
// The gaps are added to the two radii, so a contact counts slightly before the bodies touch;
// colliders that keep them apart would otherwise prevent it.
constexpr float CitizenGap = 0.16f;
constexpr float PlayerGap = 0.18f;
constexpr float YieldSpeed = 0.1f;

struct Sample {
    Ref<NetworkCombat> player;
    Vec3 position;
    double at = 0;
    /// Players move with the frames, which may run a tick ahead of `at`: a third of a step.
    double seenAt = NetworkClock::Now();
    Vec3 velocity;
    /// Kept because a collision has already stopped the player when it is sampled.
    Vec3 previous;

    float Radius() const { return player->Require<Walker>().Radius(); }
};

std::vector<Sample> samples;
std::vector<Ref<Collider>> overlaps;

bool OnFoot(const NetworkCombat& player)
{
    return player.Require<NetworkHealth>().IsAlive() &&
           !player.Require<NetworkPlayer>().InTransport() && !player.Stumbling() &&
           !PlayerSwimming::InWater(player.Object());
}

// Reach is measured on the flat and height apart from it, so people on different floors never
// touch. The test for something between them comes last and runs only for close pairs.
bool Touching(Vec3 first, Vec3 second, float reach)
{
    return FlatDistance(first, second) <= reach && std::abs(first.y - second.y) <= SameLevel &&
           !NpcSimulation::Blocked(first, second);
}

/// False when the player did not walk here.
bool Advance(Sample& sample, double now)
{
    const Vec3 position = sample.player->Position();
    const double seenAt = NetworkClock::Now();
    const auto seconds = float(seenAt - std::exchange(sample.seenAt, seenAt));
    // Walking 0.3 m in 0.1 s gives 3 m/s. A very short interval would magnify small shifts and a
    // long one would average over too much, so both give zero, which still counts as walking.
    const Vec3 velocity = seconds > 0.01f && seconds < 0.4f
                              ? (position - sample.position).Flat() / seconds
                              : Vec3::Zero;
    const bool walked = velocity.Length() <= FastestOnFoot;
    // After a jump neither velocity is kept, but the new position is, so the next tick measures
    // from where the player landed.
    sample.previous = walked ? sample.velocity : Vec3::Zero;
    sample.velocity = walked ? velocity : Vec3::Zero;
    sample.position = position;
    sample.at = now;
    return walked;
}

Vec3 VelocityOf(const NpcActor& npc, double now)
{
    if (npc.Active())
        return npc.State().velocity;
    // A calm citizen follows its route, so its velocity is the difference between two points of
    // the route one step apart. The rig must exist here; MeetCitizens makes sure of it by asking
    // Scheduled first.
    const AmbientCitizen& rig = *npc.Rig();
    const double before = now - Disturbance::StepSeconds;
    return (rig.PositionAt(now).position - rig.PositionAt(before).position) /
           Disturbance::StepSeconds;
}

void MeetCitizens(const Sample& sample)
{
    NetworkCombat& player = *sample.player;
    const Vec3 feet = sample.position;
    // A wide search that only gathers candidates; Touching below decides with the real radii.
    Physics::OverlapCapsule(feet + Vec3::Up * 0.5f, feet + Vec3::Up * 1.3f, 1.2f, overlaps,
                            Layers::Mask(Layers::Player), Triggers::Include);
    for (const Ref<Collider>& collider : overlaps) {
        const Ref<NpcActor> npc = collider->Object().GetInParents<NpcActor>();
        if (!npc || !npc->Scheduled() || npc->Down())
            continue;
        if (!Touching(feet, npc->Position(),
                      sample.Radius() + CitizenCollisionBody::Radius * npc->width + CitizenGap))
            continue;

        const Vec3 offset = (npc->Position() - feet).Flat();
        // Someone standing on the same spot gives no direction, so the player's own facing is used
        // instead.
        const Vec3 towards =
            offset.LengthSquared() > 0.0001f ? offset.Normalized() : player.Object().Forward();
        // The citizen's own speed towards the player, negative when it walks away. A player at 2.5
        // m/s meeting a citizen who approaches at 1 m/s closes at 3.5 and passes FallSpeed;
        // against a standing citizen the same player does not.
        const float approach = -Dot(VelocityOf(*npc, sample.at), towards);
        const float closing =
            approach + std::max(Dot(sample.velocity, towards), Dot(sample.previous, towards));
        // The player stumbles only if the citizen accepted the contact, and the two are pushed
        // apart. One fall ends the search, so a crowd cannot knock the player over several times
        // in a tick.
        if (closing >= FallSpeed && NpcSimulation::Contact(*npc, player, towards * 2, true)) {
            player.StumbleOnServer(-towards);
            return;
        }
        // Below a fall, only a citizen who is itself walking into the player reacts; a player
        // brushing past a standing one changes nothing.
        if (approach > YieldSpeed)
            NpcSimulation::Contact(*npc, player, Vec3::Zero, false);
    }
}

void MeetPlayer(const Sample& first, const Sample& second)
{
    const Vec3 offset = (second.position - first.position).Flat();
    if (offset.LengthSquared() < 0.0001f ||
        !Touching(first.position, second.position, first.Radius() + second.Radius() + PlayerGap))
        return;
    if (!OnFoot(*first.player) || !OnFoot(*second.player) ||
        KremlinPeaceZone::Crosses(first.position, second.position))
        return;

    const Vec3 towards = offset.Normalized();
    // Only the relative speed matters: 2 m/s against an oncoming 1.5 m/s makes 3.5, and both fall,
    // though neither was that fast. Two people running side by side close at about zero.
    if (std::max(Dot(first.velocity - second.velocity, towards),
                 Dot(first.previous - second.previous, towards)) >= FallSpeed) {
        first.player->StumbleOnServer(-offset);
        second.player->StumbleOnServer(offset);
    }
}

} // namespace

void Tick(double now)
{
    // Must come first, since the steps below reach through the player reference of each sample.
    std::erase_if(samples, [](const Sample& sample) {
        return !sample.player || !sample.player->IsSpawned();
    });
    for (NetworkCombat& player : Objects::Each<NetworkCombat>()) {
        if (!player.IsSpawned())
            continue;
        const auto known = std::ranges::find_if(
            samples, [&](const Sample& sample) { return sample.player == &player; });
        // A new player has no velocity until the second tick. Advance runs before OnFoot so that
        // the sample of someone riding or swimming stays current too.
        if (known == samples.end())
            samples.push_back({.player = player, .position = player.Position(), .at = now});
        else if (Advance(*known, now) && OnFoot(player))
            MeetCitizens(*known);
    }

    // Waits until all samples are refreshed, so that both positions belong to this tick. Starting
    // at first + 1 meets each pair once.
    for (size_t first = 0; first < samples.size(); ++first) {
        for (size_t second = first + 1; second < samples.size(); ++second)
            MeetPlayer(samples[first], samples[second]);
    }
}

void Reset()
{
    samples.clear();
}

bool PlayerNear(Vec3 point)
{
    return std::ranges::any_of(samples, [&](const Sample& sample) {
        // The reference is tested again because a player may have gone since the last tick.
        return sample.player && FlatDistance(sample.position, point) < 1 &&
               std::abs(sample.position.y - point.y) < 1 &&
               !sample.player->Require<NetworkPlayer>().InTransport();
    });
}

} // namespace Zolvan::CrowdContacts
