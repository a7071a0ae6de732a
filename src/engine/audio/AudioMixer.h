#pragma once

#include "engine/audio/AudioSource.h"

#include <map>
#include <span>

namespace Zolvan {

/// Makes the sources heard for as long as it exists. Each frame it gives the device's voices to the
/// sounds that are audible; the others go on in silence and are picked up where they are by then.
class AudioMixer final : public Tracked {
public:
    enum class Output : uint8_t { Speakers, Loopback };

    /// Null when there is no such device: the game then runs silently.
    static std::unique_ptr<AudioMixer> Open(Output output);
    ~AudioMixer();

    /// The next stretch of a loopback mix, as left and right pairs at the clips' sample rate.
    void Render(std::span<float> stereo);

private:
    struct Device;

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

    explicit AudioMixer(std::unique_ptr<Device> device);

    void Update();
    void CollectAudible();
    void Start(Voice& voice, const Audible& audible);
    unsigned BufferOf(const std::shared_ptr<AudioClip>& clip);

    std::unique_ptr<Device> device;
    std::vector<Voice> voices;
    std::vector<Audible> audibles;
    std::map<std::shared_ptr<AudioClip>, unsigned> buffers;
};

} // namespace Zolvan
