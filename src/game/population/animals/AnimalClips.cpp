/*
 * Poses a model's joints by blending an idle and a walking clip, each sampled at its own time.
 */
#include "game/population/animals/AnimalClips.h"

namespace Zolvan {

Quat AnimalClip::Track::At(double share) const
{
    // The last key blends back into the first: with 4 keys, a share of 0.9 gives place 3.6, which
    // is 0.6 of the way from key 3 to key 0.
    const double place = Math::Repeat(share, 1) * static_cast<double>(keys.size());
    const auto key = static_cast<size_t>(place);
    return Slerp(keys[key % keys.size()], keys[(key + 1) % keys.size()],
                 static_cast<float>(place - static_cast<double>(key)));
}

void AnimalClips::Sample(double idleTime, double walkTime, float walkWeight) const
{
    for (size_t track = 0; track < walk.tracks.size(); ++track) {
        const Quat standing = idle.tracks.at(track).At(idleTime / idle.seconds);
        const Quat walking = walk.tracks[track].At(walkTime / walk.seconds);
        walk.tracks[track].joint->SetLocalRotation(Slerp(standing, walking, walkWeight));
    }
}

} // namespace Zolvan
