#pragma once

#include "engine/audio/AudioSource.h"

#include <future>
#include <map>
#include <span>

namespace Zolvan {

class AudioDevice;

/// Makes the sources heard for as long as it exists. Each frame it gives the device's voices to the
/// sounds that are audible; the others go on in silence and are picked up where they are by then.
class AudioMixer final : public Tracked {
public:
    enum class Output : uint8_t { Speakers, Loopback };

    /// Null when there is no loopback device. Speakers are looked for while the game runs, and
    /// again when they are lost. Open them before there are other threads.
    static std::unique_ptr<AudioMixer> Open(Output output);
    ~AudioMixer();

    /// The next stretch of a loopback mix, as left and right pairs at the clips' sample rate.
    void Render(std::span<float> stereo);

private:
    struct Voice {
        unsigned handle = 0;
        uint64_t soundId = 0; ///< 0 while free.
        double freeAt = 0;    ///< Unscaled time, while a sound that broke off fades; else 0.
    };

    struct Audible {
        const AudioSource* source;
        const AudioSource::Sound* sound;
        Vec3 direction; ///< In the listener's frame; zero for a sound from nowhere.
        float gain;
    };

    AudioMixer();

    /// False while there is nothing to play on.
    bool HasDevice();
    bool Use(std::unique_ptr<AudioDevice> found);
    /// Gives up the device, if any, and has another looked for unless the mixer ends.
    void Replace();

    void Update();
    void CollectAudible();
    void Start(Voice& voice, const Audible& audible);
    unsigned BufferOf(const std::shared_ptr<AudioClip>& clip, bool spatial);

    std::unique_ptr<AudioDevice> device;
    std::future<std::unique_ptr<AudioDevice>> search;
    std::promise<void> end;
    std::shared_future<void> ended = end.get_future().share();
    std::vector<Voice> voices;
    std::vector<Audible> audibles;
    /// By clip, and whether it is for spatial sources.
    std::map<std::pair<std::shared_ptr<AudioClip>, bool>, unsigned> buffers;
};

} // namespace Zolvan
