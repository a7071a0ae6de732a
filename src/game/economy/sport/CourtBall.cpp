#include "game/economy/sport/CourtBall.h"

#include <cmath>

namespace Zolvan {
namespace {

constexpr float Gravity = 9.81f;
constexpr float Ceiling = 25;

/// Speeds in m/s, as (forward, upward).
constexpr Vec2 FootballShot{13, 3.2};
constexpr Vec2 FootballPass{6, 0.3};
constexpr float PuckSpeed = 17;
constexpr float ThrowSpeed = 9;
/// The cosine of the widest angle at which a throw still goes for the hoop.
constexpr float ThrowAim = 0.94f;
/// Where a throw that goes for no hoop is sent, in metres from the ball.
constexpr Vec2 LooseThrow{10, 2};
constexpr float ShortestFlight = 1.1f; ///< Seconds.
constexpr float LongestFlight = 2.3f;

constexpr float PuckFriction = 0.4f; ///< Per second on the ground.
constexpr float BallFriction = 1.1f;
constexpr float SlowestBounce = 0.6f;
constexpr float GroundBounce = 0.55f;
constexpr float WallBounce = 0.6f;

} // namespace

void CourtBall::ReturnToCentre()
{
    position = Vec3::Up * Radius(sport);
    velocity = {};
}

void CourtBall::Kick(Vec3 facing, bool pass)
{
    const Vec3 direction = facing.Flat().Normalized();
    if (sport == Sport::Hoops) {
        velocity = ThrowVelocity(direction);
    } else if (sport == Sport::Puck) {
        velocity = direction * PuckSpeed;
    } else {
        const Vec2 speed = pass ? FootballPass : FootballShot;
        velocity = direction * speed.x + Vec3::Up * speed.y;
    }
}

CourtBall::Goal CourtBall::Step(float seconds)
{
    const Vec3 from = position;
    velocity.y -= Gravity * seconds;
    position += velocity * seconds;
    if (position.y < Radius(sport))
        Land(seconds);

    for (const float side : {1.0f, -1.0f}) {
        if (Scores(from, side)) {
            velocity = {};
            return side > 0 ? Goal::Home : Goal::Away;
        }
    }

    BounceOffWalls();
    if (position.y > Ceiling || !position.IsFinite())
        ReturnToCentre();
    return Goal::None;
}

Vec3 CourtBall::Hoop(float side) const
{
    return {0, HoopHeight, side * (halfSize.y - HoopInset)};
}

Vec3 CourtBall::ThrowVelocity(Vec3 direction) const
{
    const Vec3 toHoop = Hoop(Math::Sign(direction.z)) - position;
    const bool aimed = Dot(toHoop.Flat().Normalized(), direction) >= ThrowAim;
    const Vec3 flight = aimed ? toHoop : direction * LooseThrow.x + Vec3::Up * LooseThrow.y;
    const float seconds = Math::Clamp(flight.Length() / ThrowSpeed, ShortestFlight, LongestFlight);
    return flight / seconds + Vec3::Up * (Gravity / 2 * seconds);
}

void CourtBall::Land(float seconds)
{
    const bool bounces = sport != Sport::Puck && std::abs(velocity.y) > SlowestBounce;
    const float kept = std::exp(-(sport == Sport::Puck ? PuckFriction : BallFriction) * seconds);
    velocity = {velocity.x * kept, bounces ? -GroundBounce * velocity.y : 0, velocity.z * kept};
    position.y = Radius(sport);
}

bool CourtBall::Scores(Vec3 from, float side) const
{
    if (sport == Sport::Hoops) {
        if (from.y <= HoopHeight || position.y > HoopHeight || velocity.y >= 0)
            return false;
        const Vec3 crossing =
            Lerp(from, position, Math::InverseLerp(from.y, position.y, HoopHeight));
        return FlatDistance(crossing, Hoop(side)) < HoopRadius;
    }

    if (from.z * side >= halfSize.y || position.z * side < halfSize.y)
        return false;
    const Vec3 crossing =
        Lerp(from, position, Math::InverseLerp(from.z, position.z, side * halfSize.y));
    const Vec2 mouth = GoalMouth(sport);
    return std::abs(crossing.x) < mouth.x && crossing.y < mouth.y;
}

void CourtBall::BounceOffWalls()
{
    const auto bounce = [](float& place, float& speed, float limit) {
        if (std::abs(place) > limit) {
            place = std::copysign(limit, place);
            speed *= -WallBounce;
        }
    };
    // The end walls let the centre reach the end line, where goals are judged.
    bounce(position.x, velocity.x, halfSize.x - Radius(sport));
    bounce(position.z, velocity.z, halfSize.y);
}

} // namespace Zolvan
