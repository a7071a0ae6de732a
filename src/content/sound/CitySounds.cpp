#include "content/sound/CitySounds.h"

#include "content/sound/Synth.h"
#include "game/world/sound/CitySoundscape.h"

namespace Zolvan {
namespace {

using Synth::Envelope;
using Synth::LowPass;
using Synth::Sine;
using Synth::WhiteNoise;

/// A heel, and the sole just after it.
struct Footstep {
    const char* name;
    float seconds;
    float peak;
    /// Hertz of the scuff, and how long it takes to come and to go.
    float brightness;
    float attack;
    float decay;
    /// How much of the body's weight is heard.
    float thud;
    /// The share of the scuff that is broken into grains.
    float crunch;
};

/// In the order of `FootSurface`.
constexpr Footstep Footsteps[] = {
    {"StepStone", 0.2f, 0.95f, 2600, 0.002f, 0.017f, 0.36f, 0},
    {"StepAsphalt", 0.22f, 0.95f, 1500, 0.004f, 0.029f, 0.26f, 0.25f},
    {"StepGrass", 0.3f, 0.6f, 3400, 0.025f, 0.05f, 0.22f, 0.4f},
    {"StepSnow", 0.34f, 0.78f, 1900, 0.035f, 0.06f, 0.1f, 0.9f},
};

std::shared_ptr<AudioClip> Step(const Footstep& step)
{
    return Synth::OneShot(
        step.name, step.seconds, step.peak,
        [step, noise = WhiteNoise(), scuff = LowPass(), grain = 0.0f](float time) mutable {
            grain = noise.random.Chance(0.012f) ? 2 : grain * 0.97f;
            const float contact = Envelope(time, step.attack, step.decay) +
                                  0.5f * Envelope(time - 0.06f, step.attack, step.decay);
            const float texture = Math::Lerp(1, grain, step.crunch);
            return scuff(noise() * texture, step.brightness) * contact +
                   step.thud * Sine(95, time) * Envelope(time, 0.004f, 0.03f);
        });
}

/// Traffic a few streets away, swelling and sinking, and a bird now and then.
std::shared_ptr<AudioClip> City()
{
    return Synth::Loop("CityAmbience", 19, 0.95f,
                       [noise = WhiteNoise(), rumble = LowPass(), tyres = LowPass(),
                        bird = Synth::Oscillator()](float time) mutable {
                           const float swell = Math::Noise(time * 0.22f, 0.5f);
                           float song = 0;
                           float pitch = 2900;
                           for (const float start : {3.1f, 3.28f, 3.47f, 11.6f, 11.85f}) {
                               song += Envelope(time - start, 0.02f, 0.035f);
                               if (time >= start)
                                   pitch = 2900 + 900 * std::exp((start - time) * 18);
                           }
                           return 1.9f * rumble(noise(), 130) +
                                  (0.4f + 1.5f * swell * swell) *
                                      tyres(noise(), 450 + 600 * swell) +
                                  0.05f * song * bird(pitch);
                       });
}

/// Small waves lapping at a wall.
std::shared_ptr<AudioClip> Water()
{
    return Synth::Loop(
        "River", 13, 0.7f,
        [noise = WhiteNoise(), wash = LowPass(), depths = LowPass()](float time) mutable {
            const float wave =
                Math::Square(0.5f + 0.5f * Sine(0.31f, time + Math::Noise(time * 0.4f, 3.5f)));
            const float gurgle = 0.55f + 0.9f * Math::Square(Math::Noise(time * 13, 7.5f));
            const float water = wash(noise(), 420 + 1100 * wave) * (0.3f + wave) * gurgle;
            return water - depths(water, 150);
        });
}

/// Whole numbers of hertz, so that the harmonics meet again where the loop closes.
std::shared_ptr<AudioClip> Engine()
{
    return Synth::Loop(
        "Engine", 2, 0.95f, [noise = WhiteNoise(), exhaust = LowPass()](float time) mutable {
            constexpr float Firing = 56;
            const float crank = Sine(Firing / 2, time);
            const float stroke = Sine(Firing, time);
            // What is left of an engine on a phone, whose speaker does not reach down to the
            // firing.
            const float growl =
                std::sin(Math::Tau * Firing * 6 * time + 2.5f * stroke + 0.5f * crank);
            return 0.3f * crank + stroke + 0.5f * Sine(Firing * 2, time) +
                   (0.55f * growl + 5 * exhaust(noise(), 600)) * (0.7f + 0.3f * stroke);
        });
}

/// A steady hiss with single drops in it.
std::shared_ptr<AudioClip> Rain()
{
    return Synth::Loop("Rain", 9, 0.75f,
                       [noise = WhiteNoise(), hiss = LowPass(), body = LowPass(),
                        drop = 0.0f](float time) mutable {
                           drop = noise.random.Chance(0.002f) ? noise.random.Range(0.3f, 1.6f)
                                                              : drop * 0.985f;
                           const float gust = 0.8f + 0.4f * Math::Noise(time * 0.5f, 11.5f);
                           const float shower = hiss(noise() * (gust + drop), 3200);
                           return shower - 0.7f * body(shower, 450);
                       });
}

} // namespace

void AddCitySoundscape(SceneObject& player)
{
    static const decltype(CitySoundscape::clips) clips = {Step(Footsteps[0]),
                                                          Step(Footsteps[1]),
                                                          Step(Footsteps[2]),
                                                          Step(Footsteps[3]),
                                                          City(),
                                                          Water(),
                                                          Engine(),
                                                          Rain()};
    player.Add<CitySoundscape>().clips = clips;
}

} // namespace Zolvan
