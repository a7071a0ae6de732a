/*
 * Holds each listed sound to a least loudness on a small speaker and to a peak within full scale.
 * A clip runs sample by sample through two high-pass filters in a row, and the mean square of what
 * is left becomes decibels. The clips come from the player's soundscape, the two tunes and the
 * conflict sounds, each with its own limit.
 */
#include "content/conflict/ConflictSounds.h"
#include "content/sound/CitySounds.h"
#include "content/sound/GuitarMusic.h"
#include "content/sound/StreetTune.h"
#include "engine/audio/AudioClip.h"
#include "game/world/sound/CitySoundscape.h"
#include "support/EngineTest.h"

namespace Zolvan {
namespace {

/// Two poles, of which two in a row leave what a phone's speaker plays.
struct HighPass {
    static constexpr float Cutoff = 250;

    // The output needs the two former inputs and outputs, so a filter belongs to one stream of
    // samples. A constant input x gives x - 2x + x = 0, so its output dies away.
    float operator()(float input)
    {
        const float angle = Math::Tau * Cutoff / AudioClip::SampleRate;
        const float damping = std::sin(angle) / std::sqrt(2.0f);
        const float output = ((1 + std::cos(angle)) / 2 * (input - 2 * inputs[0] + inputs[1]) +
                              2 * std::cos(angle) * outputs[0] - (1 - damping) * outputs[1]) /
                             (1 + damping);
        inputs = {input, inputs[0]};
        outputs = {output, outputs[0]};
        return output;
    }

    std::array<float, 2> inputs{};
    std::array<float, 2> outputs{};
};

/// In decibels below full scale.
double LoudnessOnAPhone(const AudioClip& clip)
{
    double energy = 0;
    // Both filters are made anew for each call, so no clip hears the tail of the one before.
    for (HighPass first, second; const float sample : clip.Samples())
        energy += Math::Square(second(first(sample)));
    // Energy is already squared, hence 10 and not 20: a mean square of 0.01 gives -20.
    return 10 * std::log10(energy / double(clip.Samples().size()));
}

using SoundLoudness = EngineTest;

TEST_F(SoundLoudness, APhonePlaysEverySoundAndNoneClips)
{
    SceneObject& player = SceneObject::Create("Player");
    AddCitySoundscape(player);
    const auto& [stone, asphalt, grass, snow, city, river, engine, rain] =
        player.Require<CitySoundscape>().clips;
    const struct {
        std::shared_ptr<AudioClip> clip;
        double least;
    } sounds[] = {
        {stone, -22},
        {asphalt, -22},
        {grass, -24},
        {snow, -24},
        {city, -20},
        {river, -24},
        {engine, -20},
        {rain, -20},
        {GuitarMusic(), -20},
        {StreetTune(), -22},
        {ConflictSounds::Shot(), -22},
        {ConflictSounds::Hit(), -22},
        {ConflictSounds::Siren(), -20},
        {ConflictSounds::BankAlarm(), -20},
    };
    for (const auto& [clip, least] : sounds) {
        EXPECT_GE(LoudnessOnAPhone(*clip), least) << clip->Name();
        // The peak may lie on either side of zero: -0.9 and 0.7 give 0.9.
        const auto [lowest, highest] = std::ranges::minmax(clip->Samples());
        EXPECT_LE(std::max(-lowest, highest), 1) << clip->Name();
    }
}

} // namespace
} // namespace Zolvan
