/*
 * Lists the sounds that a source has started and works out from the clock alone which have ended,
 * whether or not they are heard.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>

namespace Zolvan {

void AudioSource::Play()
{
    // Sounds from PlayOnce go on.
    std::erase_if(sounds, [](const Sound& sound) { return !sound.once; });
    Start(clip, 1, false);
}

void AudioSource::PlayOnce(std::shared_ptr<AudioClip> sound, float gain)
{
    Start(std::move(sound), gain, true);
}

bool AudioSource::IsPlaying() const
{
    return std::ranges::any_of(sounds, [this](const Sound& sound) { return !HasEnded(sound); });
}

void AudioSource::OnEnabled()
{
    if (playWhenEnabled)
        Play();
}

void AudioSource::Start(std::shared_ptr<AudioClip> sound, float gain, bool once)
{
    // Shared by all sources, so ids are unique; the first is 1, since 0 marks a free voice.
    static uint64_t lastId = 0;
    std::erase_if(sounds, [this](const Sound& old) { return HasEnded(old); });
    if (sound && ActiveAndEnabled())
        sounds.push_back({std::move(sound), ++lastId, Clock::Unscaled(), gain, once});
}

bool AudioSource::HasEnded(const Sound& sound) const
{
    // At pitch 2 a clip of 3 seconds ends after 1.5.
    return !Loops(sound) && (Clock::Unscaled() - sound.startedAt) * pitch > sound.clip->Seconds();
}

} // namespace Zolvan
