/*
 * Sets the source every frame to 0.35 of the city's volume, about 0.23 at 0.65, or to zero while
 * the musician is active.
 */
#include "game/world/sound/StreetMusicVolume.h"

#include "engine/audio/AudioSource.h"
#include "game/population/simulation/NpcActor.h"
#include "game/world/sound/CitySoundscape.h"

namespace Zolvan {

void StreetMusicVolume::OnFrame()
{
    constexpr float Share = 0.35f;
    const Ref<NpcActor> musician = Object().GetInParents<NpcActor>();
    const bool disturbed = musician && musician->Active();
    if (source)
        source->volume = disturbed ? 0 : Share * CitySoundscape::Volume();
}

} // namespace Zolvan
