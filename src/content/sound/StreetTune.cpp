/*
 * Synthesises a tune of 32 beats, 12 seconds long, over a plucked bass. `Play` mixes the current
 * bass note with the last few melody notes for a given time, and the clip is kept for later calls.
 */
#include "content/sound/StreetTune.h"

#include "content/sound/Synth.h"

#include <array>

namespace Zolvan {
namespace {

constexpr float Beat = 0.375f;
/// Semitones above middle C, one to a beat; the bass has one to eight beats.
constexpr std::array Melody{7, 9, 12, 9, 7, 4, 7, 7, 4, 7, 9, 7,  4, 2, 0, 0,
                            2, 4, 7,  4, 9, 7, 4, 2, 4, 2, 0, -3, 0, 2, 0, 0};
constexpr std::array Bass{-12, -15, -10, -17};

float Pluck(int semitones, float time, float decay)
{
    const float hertz = 261.63f * std::exp2(semitones / 12.0f);
    return Synth::Envelope(time, 0.01f, decay) *
           (Synth::Sine(hertz, time) + 0.25f * Synth::Sine(2 * hertz, time));
}

float Play(float time)
{
    const auto beat = static_cast<size_t>(time / Beat);
    // The bass note changes every eight beats but is struck every four. On beat 13 it is
    // `Bass[1]`, struck on beat 12.
    float sample = 0.6f * Pluck(Bass[beat / 8 % Bass.size()], time - beat / 4 * 4 * Beat, 0.3f);
    // The second condition stops the unsigned `beat - back` from wrapping below zero during the
    // first three beats.
    for (size_t back = 0; back < 4 && back <= beat; ++back)
        sample += Pluck(Melody[(beat - back) % Melody.size()], time - (beat - back) * Beat, 0.25f);
    return sample;
}

} // namespace

std::shared_ptr<AudioClip> StreetTune()
{
    static const auto tune = Synth::Loop("StreetTune", Melody.size() * Beat, 0.5f, Play);
    return tune;
}

} // namespace Zolvan
