/*
 * Places, turns and animates a citizen from the clock. Present takes the pose from an active actor
 * or else from the route, and stops early for a citizen out of sight. The time spent waiting in
 * talk is summed in `heldTime` and subtracted from the route's clock, so the walk resumes where it
 * paused.
 */
#include "game/population/citizens/AmbientCitizen.h"

#include "engine/net/NetworkClock.h"
#include "game/population/citizens/CitizenAnimator.h"
#include "game/population/citizens/CitizenCollisionBody.h"
#include "game/population/dialogue/NpcDialogue.h"
#include "game/population/simulation/NpcActor.h"
#include "game/world/environment/WorldCalendar.h"
#include "game/world/environment/WorldClimate.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float NearestGlance = 1;
constexpr float FarthestGlance = 8;
constexpr float WidestGlance = 30;

} // namespace

AmbientCitizen::AmbientCitizen() = default;
AmbientCitizen::~AmbientCitizen() = default;

void AmbientCitizen::SetRoute(std::vector<Vec3> points)
{
    route = std::move(points);
    // The animator may still hold a pose from the old route.
    if (animator)
        animator->Rest();
}

RouteSample AmbientCitizen::PositionAt(double time) const
{
    // With no route the citizen stays where it stands and does not count as moving.
    if (route.empty())
        return {Position(), Object().Forward(), false};
    return Walk().At(time + phase, Object().Forward());
}

bool AmbientCitizen::Scheduled() const
{
    if (schedule == ResidentSchedule::Always)
        return true;
    const auto climate = WorldClimate::Active();
    // Without an active climate the calendar is worked out from the network clock.
    return (climate ? climate->Calendar() : WorldCalendar::Sample(NetworkClock::Now()))
        .Allows(schedule);
}

void AmbientCitizen::Present(double time, const Audience::Viewer& viewer)
{
    const Ref<NpcActor> actor = Get<NpcActor>();
    const Ref<NpcDialogue> dialogue = Get<NpcDialogue>();
    const bool talking = dialogue && dialogue->Talking();
    // The server must be able to find a citizen with an actor, so only the others wait.
    const bool waiting = talking && !actor;
    // The first call has no earlier time to compare with, and a clock that steps back adds
    // nothing. From 98 to 100 the held time grows by 2, so the route is still sampled at 98.
    if (waiting && presentedFrame >= 0)
        heldTime += std::max(0.0, time - lastTime);
    lastTime = time;
    presentedFrame = Clock::FrameCount();

    RouteSample sample =
        actor && actor->Active() ? actor->DisturbedPose() : PositionAt(time - heldTime);
    if (sample.position != Position())
        Object().SetPosition(sample.position);

    const bool shown = Audience::Within(viewer, sample.position, ShownWithin);
    visual->SetActive(shown);
    // Everything below reads `*viewer`, which is only certain to exist once the citizen is shown.
    if (!shown) {
        if (animator)
            animator->Rest();
        return;
    }

    if (talking && activity != AmbientActivity::Lounge)
        sample.direction = (*viewer - sample.position).Flat();
    // A citizen with a single point keeps its heading unless it talks or its actor is active.
    if (talking || route.size() >= 2 || (actor && actor->Active()))
        TurnTowards(sample.direction);
    Glance(time, *viewer);
    // The held time is left out here, so the body keeps moving while the citizen waits.
    Animate(phase + time, sample.moving && !waiting);
}

void AmbientCitizen::Animate(double time, bool moving)
{
    if (!animator)
        animator = std::make_unique<CitizenAnimator>(*this);
    animator->Animate(HumanMotion::Time(time), moving, glance);
}

void AmbientCitizen::TurnTowards(Vec3 direction)
{
    // A direction shorter than 0.1 is too slight to face, as when the viewer stands on the same
    // spot.
    if (direction.LengthSquared() > 0.01f)
        Object().SetRotation(
            Slerp(Rotation(), Quat::LookRotation(direction), Math::Decay(7, Clock::Delta())));
}

void AmbientCitizen::OnStarted()
{
    Object().GetOrAdd<CitizenCollisionBody>();
}

CitizenRoute AmbientCitizen::Walk() const
{
    return {route, speed, pause, activity == AmbientActivity::Scooter};
}

void AmbientCitizen::Glance(double time, Vec3 viewer)
{
    const Vec3 offset = (viewer - Position()).Flat();
    const Vec3 forward = Object().Forward();
    const float distance = offset.Length();
    // The dot product limits the glance to about 70 degrees either side of forward. The sine lets
    // it last nearly 6 seconds in every 13, at times set by the phase.
    const bool notices = activity != AmbientActivity::Scooter && distance > NearestGlance &&
                         distance < FarthestGlance && Dot(forward, offset) > 0.35f * distance &&
                         std::sin(0.47 * time + phase) > 0.2;
    const float target =
        notices ? Math::Clamp(SignedAngle(forward, offset, Vec3::Up), -WidestGlance, WidestGlance)
                : 0;
    // Eases back to 0 in the same way once the viewer is no longer noticed.
    glance = Math::Lerp(glance, target, Math::Decay(3, Clock::Delta()));
}

} // namespace Zolvan
