#include "engine/audio/AudioClip.h"

#include <utility>

namespace Zolvan {

const std::vector<float>& AudioClip::Samples() const
{
    if (recipe)
        samples = std::exchange(recipe, nullptr)();
    return samples;
}

} // namespace Zolvan
