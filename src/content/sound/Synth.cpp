#include "content/sound/Synth.h"

#include <algorithm>

namespace Zolvan::Synth {
namespace {

constexpr float SampleSeconds = 1.0f / AudioClip::SampleRate;
constexpr size_t EdgeSamples = AudioClip::SampleRate / 500;
constexpr size_t SeamSamples = AudioClip::SampleRate / 5;

size_t SampleCount(float seconds)
{
    return size_t(seconds * AudioClip::SampleRate);
}

std::vector<float> Record(const Voice& voice, size_t count, float peak)
{
    std::vector<float> samples(count);
    float loudest = 1e-6f;
    for (size_t i = 0; i < count; ++i) {
        samples[i] = voice(float(i) * SampleSeconds);
        loudest = std::max(loudest, std::abs(samples[i]));
    }
    for (float& sample : samples)
        sample *= peak / loudest;
    return samples;
}

} // namespace

std::shared_ptr<AudioClip> OneShot(std::string name, float seconds, float peak, Voice voice)
{
    return std::make_shared<AudioClip>(std::move(name), [=] {
        std::vector<float> samples = Record(voice, SampleCount(seconds), peak);
        for (size_t i = 0; i < std::min(EdgeSamples, samples.size()); ++i) {
            samples[i] *= float(i) / EdgeSamples;
            samples[samples.size() - 1 - i] *= float(i) / EdgeSamples;
        }
        return samples;
    });
}

std::shared_ptr<AudioClip> Loop(std::string name, float seconds, float peak, Voice voice)
{
    return std::make_shared<AudioClip>(std::move(name), [=] {
        const size_t count = SampleCount(seconds);
        const size_t seam = std::min(SeamSamples, count);
        std::vector<float> samples = Record(voice, count + seam, peak);
        for (size_t i = 0; i < seam; ++i)
            samples[i] = Math::Lerp(samples[count + i], samples[i], float(i) / float(seam));
        samples.resize(count);
        return samples;
    });
}

float Envelope(float time, float attack, float decay)
{
    if (time <= 0)
        return 0;
    return time < attack ? time / attack : std::exp((attack - time) / decay);
}

float Oscillator::operator()(float hertz)
{
    phase = Math::Repeat(phase + hertz * SampleSeconds, 1);
    return std::sin(Math::Tau * phase);
}

float LowPass::operator()(float input, float cutoffHertz)
{
    const float share = Math::Decay(Math::Tau * cutoffHertz, SampleSeconds);
    first += (input - first) * share;
    second += (first - second) * share;
    return second;
}

} // namespace Zolvan::Synth
