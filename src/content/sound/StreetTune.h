#pragma once

#include <memory>

namespace Zolvan {

class AudioClip;

/// A quiet five-note air that plays on squares. Always the same clip.
std::shared_ptr<AudioClip> StreetTune();

} // namespace Zolvan
