#pragma once

#include <memory>

namespace Zolvan {

class AudioClip;

/// A loop of four picked chords.
const std::shared_ptr<AudioClip>& GuitarMusic();

} // namespace Zolvan
