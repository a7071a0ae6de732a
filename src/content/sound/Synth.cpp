/*
 * Turns a voice, a function from time to sample, into audio clips, and supplies the envelope,
 * oscillator and filter that voices can be built from. OneShot and Loop hand the clip a function
 * that records the voice sample by sample, scales the result to the peak and treats the ends. The
 * oscillator and the filter carry state from call to call, so a voice that uses them must be run
 * in time order.
 */
#include "content/sound/Synth.h"

#include <algorithm>
#include <numeric>
#include <span>

namespace Zolvan::Synth {
namespace {

constexpr float SampleSeconds = 1.0f / AudioClip::SampleRate;
constexpr size_t EdgeSamples = AudioClip::SampleRate / 500;
/// Of a loop: long enough for a swell at its end to die away rather than break off.
constexpr float SeamShare = 0.15f;
constexpr float Silent = 1e-6f;

size_t SampleCount(float seconds)
{
    return size_t(seconds * AudioClip::SampleRate);
}

std::vector<float> Record(const Voice& voice, size_t count)
{
    std::vector<float> samples(count);
    for (size_t i = 0; i < count; ++i)
        samples[i] = voice(float(i) * SampleSeconds);
    return samples;
}

void ScaleTo(float peak, std::span<float> samples)
{
    // Starting above zero keeps a silent recording from dividing by zero.
    float loudest = Silent;
    for (const float sample : samples)
        loudest = std::max(loudest, std::abs(sample));
    for (float& sample : samples)
        sample *= peak / loudest;
}

float Dot(std::span<const float> first, std::span<const float> second)
{
    return std::inner_product(first.begin(), first.end(), second.begin(), 0.0f);
}

/// Lets `head` take over from `overhang` at an even loudness. Two stretches of noise partly cancel
/// where two of a repeating tune add up, so the mix is raised by as much as they differ.
void CrossFade(std::span<const float> overhang, std::span<float> head)
{
    const float energy = std::sqrt(Dot(head, head) * Dot(overhang, overhang));
    const float likeness = Math::Clamp01(Dot(head, overhang) / std::max(energy, Silent));
    for (size_t i = 0; i < head.size(); ++i) {
        const float share = float(i) / float(head.size());
        // At share 0.5, unrelated stretches give a power of 0.5, which raises the mix by about
        // 1.41, while equal ones give 1 and stay as they are.
        const float power = 1 - 2 * share * (1 - share) * (1 - likeness);
        head[i] = Math::Lerp(overhang[i], head[i], share) / std::sqrt(power);
    }
}

} // namespace

std::shared_ptr<AudioClip> OneShot(std::string name, float seconds, float peak, Voice voice)
{
    return std::make_shared<AudioClip>(std::move(name), [=] {
        std::vector<float> samples = Record(voice, SampleCount(seconds));
        ScaleTo(peak, samples);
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
        const size_t seam = SampleCount(seconds * SeamShare);
        std::vector<float> samples = Record(voice, count + seam);
        // The overhang is what the voice plays right after `count`, so opening with it lets the
        // last kept sample run on into the first. Scaling waits until the overhang is cut off, so
        // that only kept samples set the peak.
        CrossFade(std::span(samples).last(seam), std::span(samples).first(seam));
        samples.resize(count);
        ScaleTo(peak, samples);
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
    // The phase counts turns and is carried on, so a new pitch bends the wave without a jump.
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
