#pragma once

#include "scenarios/work/WorkSmokeTest.h"

namespace Zolvan {

/// What the rides by bus and by metro have in common.
class PassengerScenario : public WorkSmokeTest {
protected:
    /// Two players who stand this far apart do not overlap.
    static constexpr float BodyWidth = 0.84f;
    /// A client's clock may run a little ahead, so that it sees the doors open before the server.
    static constexpr double DoorLagSeconds = 0.5;

    /// The host names the stop in the city chat, after `prefix`, and the client reads it there.
    void SayStop(std::string_view prefix, int stop);
    Task<int> HearStop(std::string prefix, std::string label, double seconds);

    /// Checks that three seconds of the ride take the player a good way.
    Routine CheckCarried(std::string label);

    bool Walks() const;
    float GapToOtherPlayer() const;
};

} // namespace Zolvan
