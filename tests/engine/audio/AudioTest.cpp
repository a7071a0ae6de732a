/*
 * Plays a generated tone through a mixer with loopback output and judges the samples that come
 * back. The fixture makes one source with a sine clip; a test sets it up, then steps frames and
 * renders, because changes to the scene have to pass through a frame before the mixer is asked for
 * sound. Hear takes a settled peak for each ear, while Listen keeps a continuous record in which a
 * click would show. The last tests need no mixer.
 */
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioMixer.h"
#include "engine/core/Application.h"
#include "support/EngineTest.h"

namespace Zolvan {
namespace {

class AudioTest : public EngineTest {
protected:
    AudioTest()
    {
        // One second of a sine with a peak of 0.5 that advances 0.1 radians a sample. Tests rely
        // on all three figures.
        source.clip = std::make_shared<AudioClip>("Tone", [] {
            std::vector<float> samples(AudioClip::SampleRate);
            for (size_t i = 0; i < samples.size(); ++i)
                samples[i] = 0.5f * std::sin(float(i) * 0.1f);
            return samples;
        });
    }

    /// The peak in the left and in the right ear, once a change has settled.
    Vec2 Hear(AudioMixer& mixer)
    {
        Step();
        std::vector<float> stereo(4096);
        mixer.Render(stereo);
        // The second rendering overwrites the first, so the fade that follows a change is left out
        // of the peak.
        mixer.Render(stereo);
        Vec2 peak;
        for (size_t i = 0; i < stereo.size(); i += 2)
            peak = Max(peak, {stereo[i], stereo[i + 1]});
        return peak;
    }

    /// The left ear's samples of that many frames.
    std::vector<float> Listen(AudioMixer& mixer, int frames)
    {
        std::vector<float> heard;
        for (int frame = 0; frame < frames; ++frame) {
            Step();
            // As many stereo frames as one game frame lasts, so sound and game time advance
            // together.
            std::vector<float> stereo(size_t(AudioClip::SampleRate * frameSeconds) * 2);
            mixer.Render(stereo);
            for (size_t i = 0; i < stereo.size(); i += 2)
                heard.push_back(stereo[i]);
        }
        return heard;
    }

    AudioSource& source = SceneObject::Create("Source").Add<AudioSource>();
};

TEST_F(AudioTest, ASpatialSourcePansWithTheListenerAndFadesOut)
{
    const auto mixer = AudioMixer::Open(AudioMixer::Output::Loopback);
    ASSERT_TRUE(mixer);
    SceneObject& ears = SceneObject::Create("Ears").Add<AudioListener>().Object();
    source.spatial = source.loop = true;
    source.Object().SetPosition({5, 0, 0});
    source.Play();

    const Vec2 onTheRight = Hear(*mixer);
    EXPECT_GT(onTheRight.y, std::max(0.1f, 3 * onTheRight.x));

    // The source stays where it is; turning the listener half round brings it from the right to
    // the left.
    ears.SetRotation(Quat::FromYaw(180));
    const Vec2 onTheLeft = Hear(*mixer);
    EXPECT_GT(onTheLeft.x, std::max(0.1f, 3 * onTheLeft.y));

    // The source stands at x = 5, so the distance is now maxDistance + 5. It must fall silent yet
    // go on playing.
    ears.SetPosition({-source.maxDistance, 0, 0});
    EXPECT_LT(Hear(*mixer).Length(), 0.005f);
    EXPECT_TRUE(source.IsPlaying());
}

TEST_F(AudioTest, ASoundFromNowhereIsAsLoudInBothEarsAsItIsSet)
{
    const auto mixer = AudioMixer::Open(AudioMixer::Output::Loopback);
    ASSERT_TRUE(mixer);
    source.loop = true;
    source.volume = 0.8f;
    source.Play();

    // The clip's peak of 0.5 at volume 0.8 gives 0.4.
    const Vec2 peak = Hear(*mixer);
    EXPECT_NEAR(peak.x, 0.4f, 0.01f);
    EXPECT_NEAR(peak.y, 0.4f, 0.01f);
}

TEST_F(AudioTest, ASoundBreaksOffAndGoesOnWithoutAClick)
{
    const auto mixer = AudioMixer::Open(AudioMixer::Output::Loopback);
    ASSERT_TRUE(mixer);
    source.loop = true;
    source.Play();
    std::vector<float> heard;
    // Adds eight frames to the record and judges by the last sample alone, which leaves a fade
    // those eight frames to reach exact zero.
    const auto hears = [&] {
        std::ranges::copy(Listen(*mixer, 8), std::back_inserter(heard));
        return heard.back() != 0;
    };
    EXPECT_TRUE(hears());
    const std::function<void(bool)> switches[] = {
        [&](bool on) { source.volume = on ? 1 : 0; },
        [&](bool on) { AudioListener::paused = !on; },
        [](bool on) { Application::SetFocused(on); },
        [&](bool on) { on ? source.Play() : source.Stop(); },
    };
    // Each way of silencing is switched on again before the next is tried, since pause and focus
    // are shared state and would hide what follows.
    for (const auto& turn : switches) {
        turn(false);
        EXPECT_FALSE(hears()) << &turn - switches;
        turn(true);
        EXPECT_TRUE(hears()) << &turn - switches;
    }
    source.Object().Destroy();
    EXPECT_FALSE(hears());

    float jump = 0;
    for (size_t i = 1; i < heard.size(); ++i)
        jump = std::max(jump, std::abs(heard[i] - heard[i - 1]));
    // Neighbouring samples of the tone itself differ by at most 0.5 * 2 * sin(0.05), or 0.04998,
    // so the limit leaves room for the tone and for hardly anything more.
    EXPECT_LT(jump, 0.05f);
}

TEST_F(AudioTest, ASoundIsHeardAtOnceWhileACrowdOfOthersFades)
{
    const auto mixer = AudioMixer::Open(AudioMixer::Output::Loopback);
    ASSERT_TRUE(mixer);
    std::vector<AudioSource*> crowd;
    for (int i = 0; i < 40; ++i) {
        crowd.push_back(&SceneObject::Create("Source").Add<AudioSource>());
        crowd.back()->clip = source.clip;
        crowd.back()->Play();
    }
    Listen(*mixer, 5);
    for (AudioSource* member : crowd)
        member->Stop();
    // A short wait, so that the new sound starts while the forty stopped ones are still fading.
    Listen(*mixer, 2);
    source.Play();
    EXPECT_GT(Hear(*mixer).x, 0.1f);
}

TEST_F(AudioTest, WithoutADeviceASoundStillLastsAsLongAsItsPitchSays)
{
    source.pitch = 2;
    source.Play();
    // At pitch 2 the clip of one second lasts 0.5 s: it still plays after 0.4 s and has ended
    // after 0.6 s.
    RunFor(0.4);
    EXPECT_TRUE(source.IsPlaying());
    RunFor(0.2);
    EXPECT_FALSE(source.IsPlaying());
}

TEST(AudioClip, IsPreparedWithoutHoldingUpItsCaller)
{
    std::promise<float> gate;
    // The loader blocks until the gate opens, so a Prepare that ran it on the calling thread would
    // hang here. It may run just once, because a promise gives out its future a single time.
    const AudioClip clip("Slow", [&gate] { return std::vector{gate.get_future().get()}; });
    EXPECT_FALSE(clip.Prepare());
    gate.set_value(0.5f);
    EXPECT_EQ(clip.Samples(), std::vector{0.5f});
    EXPECT_TRUE(clip.Prepare());
}

} // namespace
} // namespace Zolvan
