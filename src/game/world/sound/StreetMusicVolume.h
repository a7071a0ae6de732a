#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class AudioSource;

/// Keeps street music to the city's volume, and silent while its musician is disturbed.
class StreetMusicVolume final : public Component {
public:
    Ref<AudioSource> source;

private:
    void OnFrame() override;
};

} // namespace Zolvan
