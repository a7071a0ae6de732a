/*
 * Silences audio and boots the vehicle diagnostics before it starts the flagged smoke tests, so
 * both are in place first.
 */
#include "scenarios/Scenarios.h"

#include "scenarios/harness/SmokeRegistry.h"
#include "scenarios/harness/TestAudioSilence.h"
#include "scenarios/session/GrowthVehicleDiagnostics.h"

namespace Zolvan::Scenarios {

void Start()
{
    TestAudioSilence::Initialize();
    GrowthVehicleDiagnostics::Boot();
    SmokeRegistry::StartFlagged();
}

} // namespace Zolvan::Scenarios
