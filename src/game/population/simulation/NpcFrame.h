#pragma once

#include "engine/core/Vec3.h"
#include "game/conflict/health/LimbInjury.h"

#include <boost/describe.hpp>
#include <cstdint>

namespace Zolvan {

enum class NpcMood : uint8_t { Calm, Angry, Fleeing, Down, Recovering, Returning, Yielding };
BOOST_DESCRIBE_ENUM(NpcMood, Calm, Angry, Fleeing, Down, Recovering, Returning, Yielding)

/// The state of one disturbed citizen, as the server streams it. Times are on the simulation's
/// clock.
struct NpcFrame {
    static constexpr int32_t FullHealth = 100;
    static constexpr float GetUpSeconds = 1.4f;

    LimbInjury injuries;
    int32_t id = 0;
    int32_t health = 0;
    NpcMood mood = NpcMood::Calm; ///< A calm frame leaves the citizen to its route.
    Vec3 position;
    Vec3 impulse; ///< The velocity of a slide or a flight, while down.
    Vec3 velocity;
    float yaw = 0;
    double until = 0;  ///< When the mood's timer ends.
    double strike = 0; ///< When the citizen last threw a punch.
};
BOOST_DESCRIBE_STRUCT(NpcFrame, (),
                      (injuries, id, health, mood, position, impulse, velocity, yaw, until, strike))

} // namespace Zolvan
