#include "game/world/sound/StreetMusicVolume.h"

#include "engine/audio/AudioSource.h"
#include "game/world/sound/CitySoundscape.h"

namespace Zolvan {

void StreetMusicVolume::OnFrame()
{
    constexpr float Share = 0.35f;
    if (source)
        source->volume = Share * CitySoundscape::Volume();
}

} // namespace Zolvan
