#pragma once

#include "engine/net/Replicated.h"

namespace Zolvan {

class NetworkCombat;

/// A player's loss of balance when a crowd or a car runs into them. It is timed on the citizens'
/// shared clock, so every peer works out the same pose from two values.
class Footing {
public:
    explicit Footing(NetworkCombat& combat);

    bool Stumbling() const;
    /// Degrees: the body faces the side that the push came from.
    float Yaw() const { return balanceYaw.Value(); }
    /// Seconds.
    float Elapsed() const;
    /// 0 to 1, over the getting up.
    float Recovery() const;
    /// 0 to 1 and back, easing the pose in and out.
    float Blend() const;

    bool Stumble(Vec3 impulse);
    void Reset();

private:
    float SecondsLeft() const;

    NetworkCombat& combat;
    Replicated<double> balanceUntil;
    Replicated<float> balanceYaw;
    double nextBalance = 0;
};

} // namespace Zolvan
