/*
 * Adds up forward travel as a wheel angle; backward travel turns it back, and jumps of 2 m or more
 * are skipped.
 */
#include "game/characters/vehicles/ScooterWheelMotion.h"

namespace Zolvan {

float ScooterWheelMotion::Step(Vec3 position, Vec3 forward, bool moving)
{
    constexpr float Teleport = 2;
    if (previous && moving && FlatDistance(*previous, position) < Teleport) {
        const float travelled = Dot(forward, (position - *previous).Flat());
        // Rolling 0.1 m adds about 39.5 degrees.
        angle = Math::Repeat(angle + Math::Degrees(travelled / WheelRadius), 360);
    }
    previous = position;
    return angle;
}

} // namespace Zolvan
