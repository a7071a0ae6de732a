/*
 * Computes the sounds of fights and alarms from formulas, sample by sample, as functions of time
 * in seconds. Each clip is made at the first request and shared from then on. The generators keep
 * state between samples, which is why the lambdas that own them are mutable.
 */
#include "content/conflict/ConflictSounds.h"

#include "content/sound/Synth.h"

namespace Zolvan {

using namespace Synth;

/// A puff of noise over a tone that drops away.
const std::shared_ptr<AudioClip>& ConflictSounds::Shot()
{
    // The tone starts at 1010 and sinks towards 110, while the noise dulls from 5900 towards 900.
    static const auto clip = OneShot(
        "Shot", 0.35f, 0.8f,
        [noise = WhiteNoise(), filter = LowPass(), tone = Oscillator()](float time) mutable {
            const float crack = filter(noise(), 900 + 5000 * std::exp(-time * 30));
            const float body = tone(110 + 900 * std::exp(-time * 28));
            return crack * Envelope(time, 0.001f, 0.05f) +
                   0.6f * body * Envelope(time, 0.002f, 0.08f);
        });
    return clip;
}

const std::shared_ptr<AudioClip>& ConflictSounds::Hit()
{
    static const auto clip = OneShot(
        "Hit", 0.22f, 0.95f,
        [noise = WhiteNoise(), filter = LowPass(), tone = Oscillator()](float time) mutable {
            const float thud = tone(70 + 270 * std::exp(-time * 35));
            return thud * Envelope(time, 0.003f, 0.055f) +
                   1.3f * filter(noise(), 1100) * Envelope(time, 0.001f, 0.03f);
        });
    return clip;
}

/// A slow wail, with a little of its octave.
const std::shared_ptr<AudioClip>& ConflictSounds::Siren()
{
    static const auto clip =
        Loop("Siren", 4, 0.6f, [low = Oscillator(), high = Oscillator()](float time) mutable {
            // The pitch swings between 450 and 790 once in two seconds. Four seconds hold two
            // whole swings, so the loop meets itself at the same pitch.
            const float pitch = 620 + 170 * Sine(0.5f, time);
            return low(pitch) + 0.2f * high(2 * pitch);
        });
    return clip;
}

/// Two notes of a bell, in turn.
const std::shared_ptr<AudioClip>& ConflictSounds::BankAlarm()
{
    static const auto clip = Loop("BankAlarm", 2, 0.6f, [](float time) {
        const float pitch = Math::Repeat(time, 1) < 0.5f ? 880 : 660;
        const float ring = Sine(pitch, time) + 0.25f * Sine(pitch * 2.5f, time);
        // The envelope starts afresh each half second, just as the pitch changes, so both notes
        // are struck anew.
        return ring * Envelope(Math::Repeat(time, 0.5f), 0.01f, 0.13f);
    });
    return clip;
}

} // namespace Zolvan
