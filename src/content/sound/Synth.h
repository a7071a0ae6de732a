#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/core/Random.h"

#include <memory>

/// The few parts that every sound of the game is made from. Times in seconds, pitches in hertz.
namespace Zolvan::Synth {

/// Called once for each sample, in order, with its time: it may keep filters and phases.
using Voice = std::function<float(float time)>;

/// Scaled to the given peak, with the ends faded so that it never clicks.
std::shared_ptr<AudioClip> OneShot(std::string name, float seconds, float peak, Voice voice);

/// Scaled likewise, with its end blended into its beginning so that it repeats without a seam.
std::shared_ptr<AudioClip> Loop(std::string name, float seconds, float peak, Voice voice);

/// Rises to 1 over `attack`, then falls to about a third in every `decay`. 0 before time 0.
float Envelope(float time, float attack, float decay);

inline float Sine(float hertz, float time)
{
    return std::sin(Math::Tau * hertz * time);
}

/// A sine whose pitch may change from sample to sample.
struct Oscillator {
    float phase = 0;

    float operator()(float hertz);
};

struct WhiteNoise {
    Random random{1};

    float operator()() { return random.Range(-1, 1); }
};

/// Two poles. Subtract its output from its input for a high-pass.
struct LowPass {
    float first = 0;
    float second = 0;

    float operator()(float input, float cutoffHertz);
};

} // namespace Zolvan::Synth
