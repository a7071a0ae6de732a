/*
 * Computes where an animal is, which way it faces and how fast it moves from the time alone, so
 * equal times give equal samples and no state is advanced. `Walk` goes back and forth along the
 * points as given, with a turn at either end. `Fly` circles the cleaned `loop`: an ellipse for two
 * points, a closed spline for more.
 */
#include "game/population/animals/AnimalRoute.h"

#include "engine/core/Quat.h"

#include <algorithm>
#include <numbers>

namespace Zolvan {
namespace {

// A squared distance, so points less than 0.01 apart count as one.
constexpr float SamePointSquared = 1e-4f;
constexpr float TurnSeconds = 0.9f;

/// A resting animal is on the move for the first part of every period.
constexpr double RestPeriod = 24;
constexpr double AwakeSeconds = 17;
constexpr double EaseSeconds = 0.65;

// `pace` is the rate at which `covered` grows, which lets `Walk` multiply paces to get the
// velocity.
struct Progress {
    double covered; ///< In seconds at full pace.
    double pace;    ///< 0..1.
};

/// Of a move that gathers pace, keeps it and loses it again within `seconds`.
Progress Ramped(double elapsed, double seconds, double ramp)
{
    // The two ramps together cost one `ramp` of travel, so a whole move covers `seconds - ramp`.
    // `seconds` must be at least twice `ramp` for the parts to join.
    if (elapsed < ramp)
        return {elapsed * elapsed / (2 * ramp), elapsed / ramp};
    const double remaining = std::max(seconds - elapsed, 0.0);
    if (remaining < ramp)
        return {seconds - ramp - remaining * remaining / (2 * ramp), remaining / ramp};
    return {elapsed - ramp / 2, 1};
}

/// A clock that stands still during the rests.
Progress TravelClock(double time)
{
    const double periods = std::floor(time / RestPeriod);
    const Progress awake = Ramped(time - periods * RestPeriod, AwakeSeconds, EaseSeconds);
    // Each finished period adds 16.35 seconds of travel. At time 30 the result is 16.35 + 6 -
    // 0.325 = 22.025.
    return {periods * (AwakeSeconds - EaseSeconds) + awake.covered, awake.pace};
}

} // namespace

AnimalRoute::AnimalRoute(const std::vector<Vec3>& points) : line(points)
{
    for (const Vec3& point : points) {
        if (loop.empty() || DistanceSquared(point, loop.back()) >= SamePointSquared)
            loop.push_back(point);
    }
    // Drops a closing point that repeats the first, since the loop closes itself. A route A, B, A
    // becomes A, B and is flown as an ellipse.
    if (loop.size() > 2 && DistanceSquared(loop.front(), loop.back()) < SamePointSquared)
        loop.pop_back();
    for (size_t point = 0; point < loop.size(); ++point)
        loopLength += Distance(loop[point], loop[(point + 1) % loop.size()]);
}

bool AnimalRoute::HasLength() const
{
    // `Fly` depends on this, because its curves need two distinct points.
    return loop.size() >= 2;
}

AnimalSample AnimalRoute::Walk(double time, float speed, float phase, bool rests) const
{
    const Progress clock = rests ? TravelClock(time + phase) : Progress{time, 1};
    const float length = line.Length();
    // Never longer than the leg takes at full pace, which keeps the two ramps from overlapping on
    // a short line.
    const double ramp = std::min(0.6f, length / speed);
    // The added `ramp` makes up for the slow ends. With length 6 and speed 2 a leg lasts 3.6
    // seconds and covers exactly 6.
    const double legSeconds = ramp + length / speed;
    const double walked = clock.covered + phase / speed;
    const double legs = std::floor(walked / (legSeconds + TurnSeconds));
    const double elapsed = walked - legs * (legSeconds + TurnSeconds);
    const bool returning = std::fmod(legs, 2) != 0;

    const Progress leg = Ramped(elapsed, legSeconds, ramp);
    const auto covered = static_cast<float>(leg.covered * speed);
    const float distance = returning ? length - covered : covered;

    Vec3 direction = line.DirectionAt(distance);
    // The leg is over, so the position rests at the end while the heading swings through 180
    // degrees.
    if (elapsed >= legSeconds) {
        direction = Quat::FromYaw(
                        180 * Math::Ease(static_cast<float>(elapsed - legSeconds) / TurnSeconds)) *
                    direction;
    } else {
        // Facing along a chord around the position rounds off the corners. If the line doubles
        // back and the chord vanishes, the segment's own direction stays.
        const float reach = std::min(0.12f * length, 0.45f);
        const Vec3 chord = line.PointAt(distance + reach) - line.PointAt(distance - reach);
        if (chord.LengthSquared() > 1e-6f)
            direction = chord.Normalized();
    }
    // The travelled distance keeps growing on the way back, unlike `distance`.
    return {line.PointAt(distance), returning ? -direction : direction, legs * length + covered,
            static_cast<float>(speed * leg.pace * clock.pace)};
}

AnimalSample AnimalRoute::Fly(double time, float speed, float phase) const
{
    const double travelled = speed * time + phase;
    AnimalSample sample = loop.size() == 2 ? Orbit(travelled) : Circuit(travelled);
    sample.travelled = travelled;
    sample.velocity = speed;
    return sample;
}

/// A narrow ellipse with the two points as its ends.
AnimalSample AnimalRoute::Orbit(double travelled) const
{
    const Vec3 along = (loop[1] - loop[0]) / 2;
    const Vec3 across = Cross(Vec3::Up, along).Normalized() * (0.3f * along.Length());
    // The middle is passed at full pace and the ends at 0.3 of it, as the ellipse is 0.3 times as
    // wide as long.
    const auto angle = static_cast<float>(
        Math::Repeat(travelled / std::max(0.01f, along.Length()), 2 * std::numbers::pi));
    return {loop[0] + along + along * std::sin(angle) + across * std::cos(angle),
            (along * std::cos(angle) - across * std::sin(angle)).Normalized()};
}

/// A closed Catmull-Rom spline, each piece of which takes the same time.
AnimalSample AnimalRoute::Circuit(double travelled) const
{
    const int count = static_cast<int>(loop.size());
    // With 4 points and a loop length of 20, 12 travelled gives place 2.4: piece 2, at t = 0.4.
    const double place = Math::Repeat(travelled / loopLength, 1) * count;
    const int piece = static_cast<int>(place);
    const auto t = static_cast<float>(place - piece);
    // Taken relative to the start of the piece, which makes that point zero and drops it from the
    // formulas below.
    const auto point = [&](int offset) {
        return loop[Math::Wrap(piece + offset, count)] - loop[piece % count];
    };

    const Vec3 linear = (point(1) - point(-1)) / 2;
    const Vec3 square = point(-1) + point(1) * 2 - point(2) / 2;
    const Vec3 cubic = (point(2) - point(-1) - point(1) * 3) / 2;
    const Vec3 tangent = linear + square * (2 * t) + cubic * (3 * t * t);
    return {loop[piece % count] + (linear + (square + cubic * t) * t) * t,
            (tangent.LengthSquared() < 1e-6f ? point(1) : tangent).Normalized()};
}

} // namespace Zolvan
