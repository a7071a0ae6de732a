/*
 * Plays a court's ball on the server and draws it on clients. A kick that passes the checks sets
 * the velocity of `played`, whose position is relative to the court; each physics step moves it
 * and replicates the world position as `ball`. A goal raises the score and sets `resetAt`, which
 * stops both steps and kicks until the ball goes back to the centre. Clients never simulate: their
 * visual chases the replicated position.
 */
#include "game/economy/sport/NetworkSportCourt.h"

#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Primitives.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Objects.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/Reach.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr float CourtSight = 100;
constexpr float CourtHeight = 4;
constexpr float SidelineMargin = 0.7f;
constexpr float GameMargin = 5;

constexpr double CourtKickSeconds = 0.12;
constexpr float ShotSeconds = 0.7f;
constexpr float QuickPassSeconds = 0.35f;
constexpr double ResetSeconds = 2;
constexpr double ExerciseSeconds = 15;
constexpr int KickGrams = 15;
constexpr int KickFitness = 1;
constexpr int GoalGrams = 30;
constexpr int GoalFitness = 2;

/// A football is played with the feet: it must be low, and ahead unless it is underfoot.
constexpr float HighestFootball = 1.2f;
constexpr float Underfoot = 0.4f;
constexpr float LeastFacing = 0.05f;

constexpr float FollowRate = 18;
constexpr float SpinDegreesPerMetre = 90;

// The limit shrinks to the distance of each accepted court, so the last one kept is the nearest.
// The comparison is strict: of equally near courts the first stays, and one exactly at the limit
// is not found. The result is empty when none qualifies.
template <class Filter>
Ref<NetworkSportCourt> NearestWithin(Vec3 point, float distance, Filter accepts)
{
    Ref<NetworkSportCourt> nearest;
    for (NetworkSportCourt& court : Objects::Each<NetworkSportCourt>(Inactive::Include)) {
        if (accepts(court) && Distance(court.Position(), point) < distance) {
            distance = Distance(court.Position(), point);
            nearest = court;
        }
    }
    return nearest;
}

} // namespace

Ref<NetworkSportCourt> NetworkSportCourt::Find(int id)
{
    return Objects::FindFirst<NetworkSportCourt>(
        [id](const NetworkSportCourt& court) { return court.courtId == id; }, Inactive::Include);
}

Ref<NetworkSportCourt> NetworkSportCourt::Nearest(Vec3 point)
{
    return NearestWithin(point, CourtSight, [](const NetworkSportCourt&) { return true; });
}

Ref<NetworkSportCourt> NetworkSportCourt::NearestFootball(Vec3 point)
{
    return NearestWithin(point, Math::Infinity, [](const NetworkSportCourt& court) {
        return court.sport == Sport::Football;
    });
}

Ref<NetworkSportCourt> NetworkSportCourt::Around(Vec3 point)
{
    const Ref<NetworkSportCourt> court = Nearest(point);
    // Only the court with the nearest centre is tested, so a farther one is not returned even if
    // its margin holds the point.
    return court && court->Contains(point, GameMargin) ? court : nullptr;
}

bool NetworkSportCourt::Contains(Vec3 point, float margin) const
{
    // `halfSize.y` is the extent along z. The height limit works both ways, above and below the
    // court's origin.
    const Vec3 offset = Abs(point - Position());
    return offset.y < CourtHeight && offset.x <= halfSize.x + margin &&
           offset.z <= halfSize.y + margin;
}

float NetworkSportCourt::KickReach() const
{
    return sport == Sport::Football ? 2.3f : 2.8f;
}

std::string NetworkSportCourt::Score() const
{
    return fmt::format("{} · {} : {}", title, Home(), Away());
}

std::string NetworkSportCourt::LastGoal() const
{
    return lastGoal->value_or("Подойдите к мячу. G или кнопка удара.");
}

void NetworkSportCourt::OnServerStarted()
{
    // The simulation works from its own copy of sport and size, so a later change to the court's
    // fields does not reach it until the server starts again.
    played = {sport, halfSize};
    DevelopmentPlaceBall(Position() + Vec3::Up * Radius());
}

void NetworkSportCourt::DevelopmentPlaceBall(Vec3 point)
{
    if (!IsServer())
        return;
    // World to court frame by subtraction alone, which holds because courts lie along the world's
    // axes.
    played.position = point - Position();
    played.velocity = {};
    // Clearing the kick cooldown and the pause after a goal lets the ball be kicked at once.
    kicks.Reset();
    resetAt.reset();
    ball.Set(point);
}

bool NetworkSportCourt::KickOnServer(NetworkLifestyle& player, bool pass)
{
    // `Ready` only looks at the court's cooldown. It is started further down, once the player's
    // own has been taken, so a court still cooling down does not cost the player theirs.
    if (!IsServer() || !player.CanPlaySport() || !kicks.Ready() || resetAt ||
        !CanReachBall(player.Object()))
        return false;
    // The short cooldown is for passes in other sports; a football pass costs 0.7 s like a shot.
    if (!player.TrySportCooldown(pass && sport != Sport::Football ? QuickPassSeconds
                                                                  : ShotSeconds) ||
        !kicks.TryStart(CourtKickSeconds))
        return false;

    // Set before the reward, which goes to `lastPlayer`, and kept so that a later goal is credited
    // to the same player.
    lastPlayer = player;
    played.Kick(player.Object().Forward(), pass);
    player.ShowSportKickOnServer(sport == Sport::Hoops);
    RewardLastPlayer(KickGrams, KickFitness);
    return true;
}

bool NetworkSportCourt::CanReachBall(const SceneObject& player) const
{
    const Vec3 feet = player.Position();
    const Vec3 toBall = Ball() - feet;
    if (!Contains(feet, SidelineMargin) || toBall.Length() > KickReach())
        return false;

    // The least dot product of 0.05 accepts a ball up to about 87 degrees to either side. Within
    // 0.4 m direction is not asked for, which also avoids normalizing a vector of almost no
    // length.
    const bool facing = toBall.Flat().Length() <= Underfoot ||
                        Dot(player.Forward(), toBall.Flat().Normalized()) >= LeastFacing;
    if (sport == Sport::Football && (toBall.y > HighestFootball || !facing))
        return false;
    // The line starts 0.5 m above the feet and ends a little over the ball's centre, so it does
    // not run along the ground.
    return !Physics::Linecast(feet + Vec3::Up * 0.5f, Ball() + Vec3::Up * 0.15f,
                              Reach::WallsAndVehicles);
}

void NetworkSportCourt::OnPhysicsStep()
{
    if (!IsServer() || (resetAt && Clock::Unscaled() < *resetAt))
        return;
    // Tests and clears in one go. Were `resetAt` left set, every later step would put the ball
    // back at the centre.
    if (std::exchange(resetAt, std::nullopt)) {
        lastGoal.Set("");
        played.ReturnToCentre();
    }

    const CourtBall::Goal goal = played.Step(Clock::PhysicsStep);
    ball.Set(Position() + played.position);
    if (goal != CourtBall::Goal::None)
        CountGoal(goal);
}

void NetworkSportCourt::CountGoal(CourtBall::Goal goal)
{
    const bool basket = sport == Sport::Hoops;
    Replicated<int32_t>& score = goal == CourtBall::Goal::Home ? home : away;
    score.Set(score.Value() + (basket ? 2 : 1));
    lastGoal.Set(basket ? "Попадание! +2" : "Гол!");
    // From here the ball rests where it scored: steps return early and kicks are refused for 2 s.
    resetAt = Clock::Unscaled() + ResetSeconds;

    // The progression event needs the scorer to be still within 0.7 m of the lines; the exercise
    // reward below does not.
    if (sport == Sport::Football && lastPlayer && Contains(lastPlayer->Position(), SidelineMargin))
        lastPlayer->Require<NetworkProgression>().EventFootballGoal(courtId);
    RewardLastPlayer(GoalGrams, GoalFitness);
}

void NetworkSportCourt::RewardLastPlayer(int grams, int fitness)
{
    // One cooldown serves kicks, goals and all players of the court. After a rewarded kick, a goal
    // 10 s later adds no exercise; one 15 s later can.
    if (lastPlayer && exercise.TryStart(ExerciseSeconds))
        lastPlayer->ExerciseOnServer(grams, fitness);
}

void NetworkSportCourt::OnClientStarted()
{
    const bool puck = sport == Sport::Puck;
    if (sport == Sport::Football && footballTemplate) {
        visual = footballTemplate->InstantiateUnder(Object());
    } else {
        visual = Object().CreateChild({});
        MeshRenderer::AddTo(*visual, puck ? Primitives::Cylinder() : Primitives::Sphere(),
                            {ballMaterial});
    }
    visual->SetName(fmt::format("SportBall_{}", courtId));
    // The template is 1 m across, so a football of radius 0.24 is scaled to 0.48. The puck is
    // flattened instead.
    visual->SetLocalScale(puck ? Vec3{0.24, 0.04, 0.24} : Vec3::One * (2 * Radius()));
    visual->SetPosition(Ball());
}

void NetworkSportCourt::OnClientStopped()
{
    if (visual)
        visual->Destroy();
}

void NetworkSportCourt::OnFrame()
{
    if (!visual)
        return;
    // The position arrives at intervals of 0.05 s, so the visual closes part of the gap each frame
    // rather than jumping.
    const Vec3 drawn = Lerp(visual->Position(), Ball(), Math::Decay(FollowRate, Clock::Delta()));
    // The turn follows the gap still left after the move: 0.1 m gives 9 degrees this frame, and a
    // ball at rest stops turning as the gap closes.
    const float spin = sport == Sport::Puck ? 0 : SpinDegreesPerMetre * Distance(drawn, Ball());
    visual->SetPose(drawn, (Quat::AngleAxis(spin, Vec3::Right) * visual->Rotation()).Normalized());
}

} // namespace Zolvan
