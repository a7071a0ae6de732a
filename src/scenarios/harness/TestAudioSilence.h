#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Keeps a test process silent, since several of them share one machine.
class TestAudioSilence final : public Component {
public:
    /// Switches the silencer on when the command line or the environment marks a test run.
    static void Initialize();
    static bool Active();
    static void Silence();

private:
    void OnLate() override;

    double next = 0; ///< Unscaled time of the next sweep over the sources.
};

} // namespace Zolvan
