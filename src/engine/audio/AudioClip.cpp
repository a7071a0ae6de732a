/*
 * Makes a clip's samples once, on the calling thread or, if `Prepare` comes first, on a worker.
 */
#include "engine/audio/AudioClip.h"

#include <utility>

namespace Zolvan {

const std::vector<float>& AudioClip::Samples() const
{
    // The recipe is swapped for null before it runs, so it runs only once.
    if (recipe)
        samples = std::exchange(recipe, nullptr)();
    else if (making.valid())
        samples = making.get();
    return samples;
}

bool AudioClip::Prepare() const
{
    if (recipe)
        making = std::async(std::launch::async, std::exchange(recipe, nullptr));
    return !making.valid() || making.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

} // namespace Zolvan
