#pragma once

#include "engine/core/Vec3.h"

#include <cstdint>

namespace Zolvan {

/// What a court is for; the values of `NetworkSportCourt::sport`.
namespace Sport {
constexpr int Football = 0;
constexpr int Puck = 1;
constexpr int Hoops = 2;
} // namespace Sport

/// The ball of a court: a point with a radius, in the court's frame. Goals lie at the ends of z.
struct CourtBall {
    enum class Goal : uint8_t { None, Home, Away };

    static constexpr float HoopHeight = 3.05f;
    static constexpr float HoopInset = 1.5f; ///< From the end line.
    static constexpr float HoopRadius = 0.65f;

    int sport = Sport::Football;
    Vec2 halfSize; ///< Of the court, along x and z.
    Vec3 position;
    Vec3 velocity;

    static float Radius(int sport) { return sport == Sport::Puck ? 0.12f : 0.24f; }
    /// The half width and the height within which the ball's centre scores.
    static Vec2 GoalMouth(int sport)
    {
        return sport == Sport::Puck ? Vec2{1.38, 1.18} : Vec2{3.46, 2.21};
    }

    void ReturnToCentre();
    /// A throw that faces a hoop closely enough is carried to it.
    void Kick(Vec3 facing, bool pass);
    /// A ball that scores stops where it is.
    Goal Step(float seconds);

private:
    Vec3 Hoop(float side) const;
    Vec3 ThrowVelocity(Vec3 direction) const;
    void Land(float seconds);
    bool Scores(Vec3 from, float side) const;
    void BounceOffWalls();
};

} // namespace Zolvan
