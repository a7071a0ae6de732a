#include "scenarios/Scenarios.h"

#include "scenarios/harness/SmokeRegistry.h"
#include "scenarios/harness/TestAudioSilence.h"

namespace Zolvan::Scenarios {

void Start()
{
    TestAudioSilence::Initialize();
    SmokeRegistry::StartFlagged();
}

} // namespace Zolvan::Scenarios
