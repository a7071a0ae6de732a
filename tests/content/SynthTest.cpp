/*
 * Checks that clips made by Synth::Loop can repeat without a dip, a swell or a click where the end
 * meets the start. Loudness is the root mean square, compared between short stretches and the
 * whole clip.
 */
#include "content/sound/Synth.h"

#include <gtest/gtest.h>

#include <numeric>
#include <span>

namespace Zolvan {
namespace {

double Loudness(std::span<const float> samples)
{
    return std::sqrt(std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0) /
                     double(samples.size()));
}

TEST(Synth, ALoopOfNoiseOrOfAToneIsAsLoudAtItsSeamAsAnywhere)
{
    const Synth::Voice voices[] = {
        [noise = Synth::WhiteNoise()](float) mutable { return noise(); },
        [](float time) { return Synth::Sine(440, time); },
    };
    for (const Synth::Voice& voice : voices) {
        const auto clip = Synth::Loop("Loop", 2, 0.5f, voice);
        const std::span samples = clip->Samples();
        constexpr size_t Stretch = AudioClip::SampleRate / 20;
        // Each stretch is a twentieth of a second; a shorter rest at the end is left out.
        for (size_t start = 0; start + Stretch <= samples.size(); start += Stretch)
            EXPECT_NEAR(Loudness(samples.subspan(start, Stretch)) / Loudness(samples), 1, 0.1);
    }
}

TEST(Synth, ALoopCutInMidWaveClosesWithoutAClick)
{
    // At 50.3 waves a second, a loop of one second ends 0.3 into a wave, so a plain cut would not
    // meet its own start.
    const auto clip =
        Synth::Loop("Loop", 1, 1, [](float time) { return Synth::Sine(50.3f, time); });
    EXPECT_NEAR(clip->Samples().back(), clip->Samples().front(), 0.02);
}

} // namespace

} // namespace Zolvan
