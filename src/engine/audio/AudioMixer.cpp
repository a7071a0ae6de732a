/*
 * Shares a fixed set of OpenAL voices among the sounds worth hearing, once a frame in the Layout
 * phase. Update first makes sure of a device, then has CollectAudible list the sounds, then fades
 * and frees the voices whose sound is not listed, and last sets up a voice for each listed sound
 * that can get one. A voice is matched to its sound by id alone. Voices and buffers belong to the
 * current device: Replace forgets both, and Use makes voices for the next one.
 */
#include "engine/audio/AudioMixer.h"

#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioListener.h"
#include "engine/core/Application.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Objects.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>
#include <thread>

namespace Zolvan {
namespace {

constexpr size_t MostAudible = 32;
/// Twice as many, since sounds that break off keep theirs for a moment.
constexpr size_t VoiceCount = 2 * MostAudible;
// Below this, about -66 dB, a sound gets no voice.
constexpr float QuietestGain = 0.0005f;
/// OpenAL glides to a new gain in its next mix, which a device plays a few mixes later.
constexpr double FadeSeconds = 0.1;

/// Closing a device takes a moment, but half a minute when its sound server hangs.
constexpr std::chrono::seconds LongestFarewell{5};

} // namespace

std::unique_ptr<AudioMixer> AudioMixer::Open(Output output)
{
    // The constructor is private, so make_unique cannot reach it.
    std::unique_ptr<AudioMixer> mixer(new AudioMixer);
    // No speakers are opened here. The first Update finds neither a device nor a search, and
    // starts one.
    if (output == Output::Speakers)
        AudioDevice::FollowChosenOutput();
    else if (!mixer->Use(AudioDevice::OpenLoopback()))
        return nullptr;
    return mixer;
}

AudioMixer::AudioMixer()
{
    FrameLoop::On(FramePhase::Layout).Subscribe(*this, &AudioMixer::Update);
}

AudioMixer::~AudioMixer()
{
    // Must come before Replace, so that the search started there, or one already running, does not
    // go on looking for speakers.
    end.set_value();
    if (device) {
        alListenerf(AL_GAIN, 0);
        // A soundId other than 0 means a voice in use; without one there is no fade to wait for.
        if (std::ranges::any_of(voices, &Voice::soundId))
            std::this_thread::sleep_for(std::chrono::duration<double>(FadeSeconds));
        Replace();
    }
    if (search.valid())
        search.wait_for(LongestFarewell);
}

bool AudioMixer::Use(std::unique_ptr<AudioDevice> found)
{
    if (!found)
        return false;
    device = std::move(found);
    // OpenAL calls go to the current context, so this comes before the voices are made.
    alcMakeContextCurrent(device->context);
    // CollectAudible has already put the distance into the gain; OpenAL must not weaken the sound
    // a second time.
    alDistanceModel(AL_NONE);
    voices.resize(VoiceCount);
    for (Voice& voice : voices)
        alGenSources(1, &voice.handle);
    return true;
}

void AudioMixer::Replace()
{
    // The context goes away with the device, which is handed over below, so it must not stay
    // current.
    alcMakeContextCurrent(nullptr);
    // Old handles mean nothing to the next device. Sounds that are still going count as fresh
    // there and get new voices.
    voices.clear();
    buffers.clear();
    search = AudioDevice::Find(std::move(device), ended);
}

bool AudioMixer::HasDevice()
{
    if (device && device->IsConnected())
        return true;
    // While a search runs, device is null and search is valid, so no second one is started.
    if (device || !search.valid())
        Replace();
    // A wait of zero only polls, so a frame is not held up. get() leaves search invalid, so after
    // a null result the next frame searches again.
    return search.wait_for(std::chrono::seconds(0)) == std::future_status::ready &&
           Use(search.get());
}

void AudioMixer::Render(std::span<float> stereo)
{
    // Needs a device. OpenAL counts left and right pairs, so 960 floats are 480 samples.
    alcRenderSamplesSOFT(device->handle, stereo.data(), ALCsizei(stereo.size() / 2));
}

void AudioMixer::CollectAudible()
{
    audibles.clear();
    // With an empty list Update fades every voice out, while the sounds' own time runs on.
    if (AudioListener::paused || !Application::IsFocused())
        return;

    const auto listener =
        Objects::FindFirst<AudioListener>([](const auto& ears) { return ears.Enabled(); });
    for (const AudioSource& source : Objects::Each<AudioSource>()) {
        if (source.mute || source.sounds.empty() || (source.spatial && !listener))
            continue;
        const Vec3 offset =
            source.spatial ? listener->Object().WorldPose().ToLocal(source.Position()) : Vec3{};
        // With distances 1 and 50, a sound 25.5 away gets (25.5 - 1) / 49 = 0.5, so a fade of 0.5.
        const float fade =
            1 - Math::InverseLerp(source.minDistance, source.maxDistance, offset.Length());
        for (const AudioSource::Sound& sound : source.sounds) {
            const float gain = AudioListener::volume * source.volume * sound.gain * fade;
            if (gain < QuietestGain || source.HasEnded(sound))
                continue;
            // A loop takes several frames' time to make, and nobody misses its first moments.
            if (!source.Loops(sound) || Clock::IsManual() || sound.clip->Prepare())
                audibles.push_back({&source, &sound, offset.Normalized(), gain});
        }
    }

    if (audibles.size() <= MostAudible)
        return;
    // Lower priority number first, then the louder: priority 0 at gain 0.1 goes before priority
    // 128 at gain 1.
    std::ranges::sort(audibles, {},
                      [](const Audible& a) { return std::pair(a.source->priority, -a.gain); });
    audibles.resize(MostAudible);
}

void AudioMixer::Update()
{
    if (!HasDevice())
        return;
    CollectAudible();

    for (Voice& voice : voices) {
        const auto isVoiced = [&voice](const Audible& audible) {
            return audible.sound->id == voice.soundId;
        };
        // A sound that is audible again during its fade keeps its voice, and the loop below raises
        // its gain.
        if (voice.soundId == 0 || std::ranges::any_of(audibles, isVoiced)) {
            voice.freeAt = 0;
        } else if (voice.freeAt == 0) {
            alSourcef(voice.handle, AL_GAIN, 0);
            voice.freeAt = Clock::Unscaled() + FadeSeconds;
        } else if (Clock::Unscaled() >= voice.freeAt) {
            alSourceStop(voice.handle);
            // Keeps the handle and resets the rest, which makes the voice free.
            voice = {voice.handle};
        }
    }

    for (const Audible& audible : audibles) {
        auto voice = std::ranges::find(voices, audible.sound->id, &Voice::soundId);
        const bool fresh = voice == voices.end();
        if (fresh)
            voice = std::ranges::find(voices, uint64_t{0}, &Voice::soundId);
        if (voice == voices.end())
            continue; // Until another has faded.

        alSourcef(voice->handle, AL_GAIN, audible.gain);
        alSourcef(voice->handle, AL_PITCH, audible.source->pitch);
        alSourcei(voice->handle, AL_LOOPING, audible.source->Loops(*audible.sound));

        // OpenAL's listener looks along -z.
        const Vec3 direction = audible.direction;
        alSource3f(voice->handle, AL_POSITION, direction.x, direction.y, -direction.z);
        if (fresh)
            Start(*voice, audible);
    }
}

void AudioMixer::Start(Voice& voice, const Audible& audible)
{
    const AudioSource::Sound& sound = *audible.sound;
    // The present pitch counts for all the time since the start, as in HasEnded.
    const double played = (Clock::Unscaled() - sound.startedAt) * audible.source->pitch;
    voice.soundId = sound.id;
    // The buffer comes before the offset, which is a place within it. OpenAL refuses a new buffer
    // on a playing voice, so the voice must be a free one.
    alSourcei(voice.handle, AL_BUFFER, ALint(BufferOf(sound.clip, audible.source->spatial)));
    // A loop 6 seconds in, with a clip of 4 seconds, starts at 2.
    alSourcef(voice.handle, AL_SEC_OFFSET, float(Math::Repeat(played, sound.clip->Seconds())));
    alSourcePlay(voice.handle);
}

unsigned AudioMixer::BufferOf(const std::shared_ptr<AudioClip>& clip, bool spatial)
{
    // The key shares ownership of the clip, so its buffer is filled once and stays valid for later
    // sounds until Replace.
    const auto [entry, added] = buffers.try_emplace({clip, spatial});
    if (added) {
        // OpenAL thins a mono sound from nowhere out, but plays a stereo one as it is.
        const size_t channels = spatial ? 1 : 2;
        std::vector<float> samples;
        samples.reserve(clip->Samples().size() * channels);
        for (const float sample : clip->Samples())
            samples.insert(samples.end(), channels, sample);
        alGenBuffers(1, &entry->second);
        alBufferData(entry->second, spatial ? AL_FORMAT_MONO_FLOAT32 : AL_FORMAT_STEREO_FLOAT32,
                     samples.data(), ALsizei(samples.size() * sizeof(float)),
                     AudioClip::SampleRate);
    }
    return entry->second;
}

} // namespace Zolvan
