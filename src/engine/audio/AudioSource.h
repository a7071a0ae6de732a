#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"

namespace Zolvan {

/// Plays clips from its object. It keeps the same state with or without a sound device.
class AudioSource final : public Component {
public:
    std::shared_ptr<AudioClip> clip;
    float volume = 1;
    float pitch = 1;
    bool loop = false;
    bool mute = false;
    bool playWhenEnabled = false;

    /// A spatial source comes from its object's direction. It is at full volume within
    /// `minDistance` and fades evenly to nothing at `maxDistance`.
    bool spatial = false;
    float minDistance = 1;
    float maxDistance = 50;

    /// When there are more sounds than voices, the lower numbers are heard.
    int priority = 128;

    /// Starts `clip` from its beginning. A source that is not enabled plays nothing.
    void Play();

    /// Over whatever is already playing.
    void PlayOnce(std::shared_ptr<AudioClip> sound, float gain = 1);
    void Stop() { sounds.clear(); }
    bool IsPlaying() const;

private:
    friend class AudioMixer;

    struct Sound {
        std::shared_ptr<AudioClip> clip;
        uint64_t id = 0;
        double startedAt = 0;
        float gain = 1;
        bool once = false;
    };

    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

    void Start(std::shared_ptr<AudioClip> sound, float gain, bool once);
    bool Loops(const Sound& sound) const { return loop && !sound.once; }
    bool HasEnded(const Sound& sound) const;

    std::vector<Sound> sounds;
};

} // namespace Zolvan
