#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// The ears: spatial sounds are heard from the first enabled one.
class AudioListener final : public Component {
public:
    /// These two hold for every source of the process.
    static inline float volume = 1;
    static inline bool paused = false;
};

} // namespace Zolvan
