/*
 * Places and poses one animal a frame as a function of the clock. SampleMotion turns a time into
 * position, direction, distance and velocity; Present uses that sample to decide visibility, then
 * passes it to the installed presentation or, without one, to the simple rig. The `visible` and
 * `reacting` flags are rewritten by each Present and steer the head and tail.
 */
#include "game/population/animals/CityAnimal.h"

#include "game/characters/body/HumanJoints.h"
#include "game/population/animals/NaturalAnimalPresentation.h"
#include "game/shared/DedicatedServer.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float ShownWithin = 150;
constexpr float ReactsWithin = 4;
constexpr float StandingBelow = 0.001f;

} // namespace

AnimalSample CityAnimal::SampleMotion(double time) const
{
    // Built at the first sample and then kept, so later changes to `route` have no effect. An
    // empty route becomes a short one ahead of where the animal stands, as AnimalRoute needs at
    // least one point.
    if (!path)
        path.emplace(route.empty() ? std::vector{Position(), Position() + Vec3::Forward} : route);

    const bool flies = kind == CityAnimalKind::Pigeon;
    // Stands for an animal with no speed or no length to its route, since Walk and Fly may not be
    // asked then. Its velocity stays 0.
    AnimalSample sample{path->Start(), Object().Forward()};
    if (speed > 0 && path->HasLength())
        sample = flies ? path->Fly(time, speed, phase) : path->Walk(time, speed, phase, resting);
    if (flies)
        sample.position.y += FlightHeight();
    return sample;
}

float CityAnimal::FlightHeight() const
{
    // Scrambles the phase into a fraction that is the same at each call, so the height needs no
    // storage. Phase 0 gives a fraction of 0 and thus 9 m.
    return 9 + 4 * static_cast<float>(Math::Repeat(std::sin(phase * 12.9898) * 43758.547, 1));
}

void CityAnimal::Present(double time, const Audience::Viewer& viewer)
{
    const AnimalSample sample = viewer ? SampleMotion(time) : AnimalSample{};
    // Marked as checked even when nothing is found, so the catalog is searched once, at the first
    // viewer. It must precede the use of `body`, which Install replaces.
    if (viewer && !std::exchange(presentationChecked, true))
        natural = NaturalAnimalPresentation::Install(*this);

    visible = body && Audience::Within(viewer, sample.position, ShownWithin);
    reacting = visible && Audience::Within(viewer, sample.position, ReactsWithin);
    if (body)
        body->SetActive(visible);
    if (!visible)
        return;

    // Set before posing, because the head's yaw is worked out from the viewer in this object's
    // local space.
    Object().SetPose(sample.position, Quat::LookRotation(sample.direction));
    if (natural)
        natural->PoseMotion(
            {time, phase, sample.travelled, sample.velocity, speed, reacting, *viewer});
    else
        PoseSimpleRig(static_cast<float>(Math::Repeat(time, 1000)), sample, *viewer);
}

void CityAnimal::OnFrame()
{
    Present(Audience::Time(), Audience::Player());
    // On a dedicated server the first frame is also the last, yet SampleMotion still answers for a
    // given time.
    if (IsDedicatedServer())
        SetEnabled(false);
}

void CityAnimal::PoseSimpleRig(float time, const AnimalSample& sample, Vec3 viewer) const
{
    const bool duck = kind == CityAnimalKind::Duck;
    const bool pigeon = kind == CityAnimalKind::Pigeon;
    // Standing is tested first, so an animal whose speed is 0 does not divide by it.
    const float pace = sample.velocity < StandingBelow ? 0 : Math::Clamp01(sample.velocity / speed);
    // Distance drives the legs, so they halt with the animal. At 9 radians a metre a full swing
    // takes about 0.7 m, and at 4 about 1.6 m.
    const float stride =
        pace * std::sin(phase + (IsLarge(kind) ? 4 : 9) *
                                    static_cast<float>(Math::Repeat(sample.travelled, 100)));

    float bob = 0.018f * std::abs(stride);
    if (duck)
        bob = 0.025f * std::sin(3 * time + phase);
    else if (pigeon)
        bob = 0.07f * std::sin(2 * time + phase);
    body->SetLocalPosition(Lerp(body->LocalPosition(), Vec3::Up * bob, 7 * Clock::Delta()));

    PoseSimpleHead(time, sample, viewer);
    const float wagRate = reacting && kind == CityAnimalKind::Dog ? 15 : 4;
    SetJoint(tail, {0, 25 * std::sin(wagRate * time + phase), 0});

    const float swing = stride * (duck ? 12 : IsLarge(kind) ? 13 : 24);
    // Legs 0 and 3 swing together against 1 and 2.
    for (size_t leg = 0; leg < legs.size(); ++leg)
        SetJoint(legs[leg], {leg % 3 == 0 ? swing : -swing, 0, 0});
    // Each link lags the one before by 0.6 radians, which sends a wave down the trunk.
    for (size_t link = 0; link < trunk.size(); ++link)
        SetJoint(trunk[link], {12 + 12 * std::sin(0.9 * time + phase - 0.6 * link),
                               7 * std::sin(0.6f * time + phase), 0});

    const float flap = pigeon ? 40 * std::sin(10 * time + phase) : duck ? 5 : 0;
    for (size_t wing = 0; wing < wings.size(); ++wing)
        SetJoint(wings[wing], {0, 0, wing == 0 ? -flap : flap});
}

void CityAnimal::PoseSimpleHead(float time, const AnimalSample& sample, Vec3 viewer) const
{
    Vec3 angles{8 * std::sin(3 * time), 9 * std::sin(1.3f * time + phase), 0};
    // A duck keeps its idle nod and ignores the viewer. Others nod only while standing.
    if (kind != CityAnimalKind::Duck) {
        angles.x = sample.velocity < StandingBelow ? 8 * std::sin(0.7f * time + phase) : 0;
        if (reacting)
            angles.y = Math::Clamp(Object().PointToLocal(viewer).Yaw(), -45, 45);
    }
    SetJoint(head, angles);
}

} // namespace Zolvan
