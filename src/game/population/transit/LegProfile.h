#pragma once

namespace Zolvan {

/// One run from rest to rest: an even ramp up, a cruise and an even ramp down. A leg too short for
/// the cruising speed just touches a lower one.
class LegProfile {
public:
    struct Progress {
        float travelled = 0; ///< Metres.
        float speed = 0;     ///< Metres per second.
    };

    LegProfile(float length, float cruiseSpeed, float acceleration);

    float Seconds() const { return seconds; }
    Progress At(float elapsed) const;

private:
    float length;
    float acceleration;
    float topSpeed;
    float seconds;
};

} // namespace Zolvan
