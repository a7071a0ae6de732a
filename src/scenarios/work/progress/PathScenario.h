#pragma once

#include "game/session/progression/NetworkProgression.h"
#include "scenarios/work/WorkSmokeTest.h"

namespace Zolvan {

/// What the two scenarios of the personal path have in common.
class PathScenario : public WorkSmokeTest {
protected:
    /// Open ground just outside the peace zone.
    static constexpr Vec3 PracticeSpot{0, 0.2, -121};
    static constexpr std::array<const char*, 4> Groups{"Город", "Карьера", "Бокс", "Тир"};
    /// A little longer than the server keeps two claims apart.
    static constexpr double ClaimGateSeconds = 0.8;

    /// One practice, up to that strength. The two checks' labels begin with `prefix`.
    Routine Practise(int strength, std::string prefix);
    /// Asks for a reward that is not due, and waits for the refusal. Its notice must be the first
    /// of its kind since the last reward, or since joining.
    Routine ClaimInVain(int goal);
    void ClickInPanel(std::string_view button) const { Click(hud->DevelopmentView(), button); }
};

} // namespace Zolvan
