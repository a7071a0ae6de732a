/*
 * Plays one attack at a time into a loopback mixer and judges by the rendered samples whether a
 * listener at a given spot hears it. The listener and the audience spectator move to that spot
 * together, then one step starts the sound before the mixer is rendered. Volume and spectator are
 * static state, so the test moves both off its own settings before it ends.
 */
#include "game/conflict/combat/CombatEffects.h"
#include "content/conflict/ConflictSounds.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioMixer.h"
#include "game/population/Audience.h"
#include "game/world/sound/CitySoundscape.h"
#include "support/EngineTest.h"

namespace Zolvan {
namespace {

using CombatEffectsTest = EngineTest;

TEST_F(CombatEffectsTest, AShotIsHeardAtBothEndsOfItsLineUnlessItFliesOff)
{
    const auto mixer = AudioMixer::Open(AudioMixer::Output::Loopback);
    ASSERT_TRUE(mixer);
    SceneObject& ears = SceneObject::Create("Ears").Add<AudioListener>().Object();
    const Vec3 muzzle{1000, 1.5, 0};
    const Vec3 target = muzzle + Vec3::Forward * 80;
    const auto isHeardAt = [&](Vec3 place, CombatAction action, bool hit) {
        ears.SetPosition(place);
        Audience::SetSpectator(place);
        CombatEffects::Play({action, Vec3::Forward, muzzle, target, Vec3::Back, hit},
                            {.shot = ConflictSounds::Shot(), .impact = ConflictSounds::Hit()});
        Step();
        std::vector<float> stereo(4096);
        mixer->Render(stereo);
        // Gives the sound time to fade, or its tail could count as heard in the next probe.
        RunFor(1.5);
        return std::ranges::max(stereo) > 0.001f;
    };

    using enum CombatAction;
    EXPECT_TRUE(isHeardAt(muzzle, Shoot, true));
    EXPECT_TRUE(isHeardAt(target, Shoot, true));
    EXPECT_TRUE(isHeardAt((muzzle + target) / 2, Shoot, true));
    EXPECT_TRUE(isHeardAt(muzzle, Shoot, false));
    // A miss makes no impact here, and the muzzle's own sound, still heard 40 m away, does not
    // carry 80 m.
    EXPECT_FALSE(isHeardAt(target, Shoot, false));
    EXPECT_FALSE(isHeardAt(muzzle, Punch, true));

    while (CitySoundscape::Volume() > 0)
        CitySoundscape::CycleVolume();
    EXPECT_FALSE(isHeardAt(muzzle, Shoot, true));
    CitySoundscape::CycleVolume();
    Audience::SetSpectator({});
}

} // namespace
} // namespace Zolvan
