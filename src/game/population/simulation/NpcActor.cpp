#include "game/population/simulation/NpcActor.h"

#include "engine/core/Log.h"
#include "engine/net/NetworkTransform.h"
#include "engine/physics/CapsuleCollider.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/CitizenCollisionBody.h"
#include "game/population/citizens/CitizenPoses.h"
#include "game/population/simulation/NpcSimulation.h"

namespace Zolvan {
namespace {

constexpr float PunchSeconds = 0.45f;
/// A client's way to a new frame. It outlasts the wait for the next one, which may be late.
constexpr float WalkSeconds = 0.25f;
/// The mean age of the latest frame, its journey included.
constexpr float FrameAgeSeconds = 0.15f;
/// Nobody walks or is thrown farther than that between two frames.
constexpr float LongestWalk = 4;

std::map<int32_t, Ref<NpcActor>>& Registry()
{
    static std::map<int32_t, Ref<NpcActor>> actors;
    return actors;
}

} // namespace

const std::map<int32_t, Ref<NpcActor>>& NpcActor::All()
{
    return Registry();
}

Ref<NpcActor> NpcActor::Find(int32_t id)
{
    const auto found = Registry().find(id);
    return found != Registry().end() ? found->second : nullptr;
}

void NpcActor::Apply(const NpcFrame& frame)
{
    // One who is first seen getting up has no fall behind it yet.
    const bool falls = frame.mood == NpcMood::Down ? state.mood != NpcMood::Down
                                                   : frame.mood == NpcMood::Recovering && !Down();
    if (falls && fallMotion) {
        fallStarted = Clock::Game();
        fallFacing = Rotation();
        fallMotion->Begin(stableId);
    }
    state = frame;

    // On a client, the frames move the body until it is calm.
    if (const auto transform = Get<NetworkTransform>())
        transform->SetSynchronizing(NpcSimulation::RunsHere() || !Active());
    const bool walks = Distance(Position(), frame.position) < LongestWalk;
    arrival = walks ? Clock::Game() + WalkSeconds : 0;
}

bool NpcActor::Scheduled() const
{
    return rig && rig->Scheduled() && (!incident || incident->OnScene());
}

RouteSample NpcActor::DisturbedPose() const
{
    Vec3 position = state.position;
    if (!NpcSimulation::RunsHere()) {
        // Whoever strikes at what they see must not miss because the server is ahead.
        position += state.velocity.Flat() * FrameAgeSeconds;
        if (const double left = arrival - Clock::Game(); left > 0)
            position = Lerp(Position(), position, Clock::Delta() / (Clock::Delta() + float(left)));
    }
    return {position, Quat::FromYaw(state.yaw) * Vec3::Forward, Moving()};
}

void NpcActor::OnCreated()
{
    rig = Get<AmbientCitizen>();
    incident = Get<CityIncident>();
    hitbox = Get<CapsuleCollider>();
    if (rig) {
        SceneObject& visual = *rig->visual;
        basePose = {visual.LocalPosition(), visual.LocalRotation()};
        scooter = visual.Find("ElectricScooter");
        fallMotion.emplace(visual);
    }
    Object().GetOrAdd<CitizenCollisionBody>();
}

void NpcActor::OnEnabled()
{
    if (stableId != 0 && !Registry().try_emplace(stableId, this).second)
        Log::Error("Duplicate NPC id {}", stableId);
}

void NpcActor::OnDisabled()
{
    if (Find(stableId) == this)
        Registry().erase(stableId);
}

void NpcActor::OnLate()
{
    if (hitbox)
        hitbox->SetEnabled(Scheduled() && !Down());
    if (!rig || (!Active() && previous == NpcMood::Calm))
        return;

    if (scooter)
        scooter->SetActive(!Active());
    if (Active() && rig->PresentedFrame() != Clock::FrameCount()) {
        const RouteSample sample = DisturbedPose();
        Object().SetPosition(sample.position);
        rig->TurnTowards(sample.direction);
    }

    const bool shown = rig->visual->ActiveInHierarchy();
    if (!Active())
        rig->visual->SetLocalPose(basePose.position, basePose.rotation);
    else if (shown && Down())
        PoseFallen();
    else if (shown)
        PoseStanding();
    previous = state.mood;
}

/// Those who sit or ride are authored off the ground.
Vec3 NpcActor::StandingPosition() const
{
    const bool raised =
        rig->activity == AmbientActivity::Scooter || rig->activity == AmbientActivity::Lounge;
    return raised ? Vec3::Zero : basePose.position;
}

void NpcActor::PoseStanding() const
{
    SceneObject& visual = *rig->visual;
    visual.SetLocalPose(visual.LocalPosition() + StandingPosition() - basePose.position,
                        basePose.rotation);
    if (state.mood == NpcMood::Angry)
        CitizenPoses::RaisedFists(
            *rig, Math::Clamp01(1 - float(NpcSimulation::Now() - state.strike) / PunchSeconds));
}

void NpcActor::PoseFallen()
{
    const auto elapsed = static_cast<float>(Clock::Game() - fallStarted);
    Object().SetRotation(HumanFallMotion::Facing(fallFacing, state.yaw, elapsed));

    const bool gettingUp = state.mood == NpcMood::Recovering;
    const float recovery =
        gettingUp
            ? 1 - Math::Clamp01(float(state.until - NpcSimulation::Now()) / NpcFrame::GetUpSeconds)
            : 0;
    fallMotion->Apply(elapsed, recovery, !gettingUp && state.impulse.y != 0, StandingPosition(),
                      true);
}

} // namespace Zolvan
