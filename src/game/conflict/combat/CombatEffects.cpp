/*
 * Turns an attack report into a short-lived scene object with particles, a line and a sound.
 * `Play` first drops attacks that cross the peace zone, then creates the object at the attack's
 * origin while activation is held. A hit adds a burst at the point struck; a shot adds a streak
 * and its own sound source, and other attacks sound from the origin. The colours and counts depend
 * on the report, the material and clips on the caller's style.
 */
#include "game/conflict/combat/CombatEffects.h"

#include "engine/audio/AudioSource.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleEmitter.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/Transients.h"
#include "game/population/Audience.h"
#include "game/world/sound/CitySoundscape.h"

namespace Zolvan {
namespace {

// Outlasts the burst, whose last particle can start at 0.15 s and live for 0.55 s, so it is gone
// by 0.7 s.
constexpr double LifeSeconds = 1.1;
constexpr Color Blood{0.65f, 0.025f, 0.025f};
constexpr Color ShotSparks{0.2f, 1, 0.92f};
constexpr Color Dust{0.9f, 0.73f, 0.42f};

struct Streak {
    const char* name;
    Color color;
    float width; ///< Metres, at the muzzle.
    double seconds;
};
constexpr Streak Pulse{"BlasterPulse", {0.3f, 1, 0.92f}, 0.065f, 0.13};
constexpr Streak Tracer{"BallisticTracer", {1, 0.78f, 0.4f}, 0.018f, 0.065};

Transients effects;
int bloodBursts = 0;

void AddBurst(SceneObject& effect, const AttackReport& attack, const CombatEffects::Style& style)
{
    // A report may carry a zero normal, which gives no direction to look along, so the burst then
    // opens upwards.
    const Vec3 outward = attack.normal.LengthSquared() > 0.01f ? attack.normal : Vec3::Up;
    // Three centimetres along the normal keep the particles from starting inside the surface.
    effect.SetPose(attack.point + attack.normal * 0.03f, Quat::LookRotation(outward));

    ParticleEmitter& burst = effect.Add<ParticleEmitter>();
    burst.SetMainMaterial(style.material);
    burst.loop = false;
    burst.duration = 0.15f;
    // With no steady rate, the particles come out at once: 14 or 7 of them, both under the cap of
    // 18.
    burst.rate = 0;
    burst.burst = attack.blood ? 14 : 7;
    burst.maximumParticles = 18;
    burst.radius = 0.06f;
    burst.coneAngle = 38;
    burst.lifetime = {0.18f, 0.55f};
    burst.speed = {0.6f, 2};
    burst.size = {0.025f, attack.blood ? 0.08f : 0.05f};
    burst.gravity = 0.5f;
    // Blood goes before the action: a shot that draws blood is red, a bloodless shot sparks, and a
    // bloodless blow raises dust.
    burst.color = attack.blood ? Blood : attack.action == CombatAction::Shoot ? ShotSparks : Dust;
}

void AddStreak(SceneObject& effect, const AttackReport& attack, const CombatEffects::Style& style)
{
    const Streak& streak = style.pulse ? Pulse : Tracer;
    SceneObject& child = effect.CreateChild(streak.name);
    // The streak vanishes long before its parent, which stays for the particles and the sound.
    child.DestroyAfter(streak.seconds);

    LineRenderer& line = child.Add<LineRenderer>();
    line.SetMainMaterial(style.material);
    line.points = {attack.origin, attack.point};
    line.startColor = line.endColor = streak.color;
    line.startWidth = streak.width;
    line.endWidth = 0.01f;
}

void AddSound(SceneObject& effect, std::shared_ptr<AudioClip> clip, float volume)
{
    AudioSource& sound = effect.Add<AudioSource>();
    // Must be read before the next line moves the pointer out of `clip`. Without a clip the source
    // stays quiet.
    sound.playWhenEnabled = clip != nullptr;
    sound.clip = std::move(clip);
    sound.volume = volume * CitySoundscape::Volume();
    sound.spatial = true;
    sound.minDistance = 2;
    sound.maxDistance = 45;
}

/// The end nearer to the listener: a line can be longer than a shot is heard.
Vec3 ShotHeardFrom(const AttackReport& attack)
{
    // With no listener the ear is put at the origin. Its distance to the origin is then 0, so the
    // origin is chosen.
    const Vec3 ear = Audience::Player().value_or(attack.origin);
    const bool nearTarget =
        DistanceSquared(ear, attack.point) < DistanceSquared(ear, attack.origin);
    // A shot fired 60 m away that hits 5 m from the listener sounds from the hit, since 60 m is
    // past the 45 m maximum. A miss sounds from the origin.
    return attack.hit && nearTarget ? attack.point : attack.origin;
}

} // namespace

void CombatEffects::Play(const AttackReport& attack, const Style& style)
{
    if (KremlinPeaceZone::Crosses(attack.origin, attack.point))
        return;
    // Adds 1 or 0. Attacks dropped above are not counted.
    bloodBursts += attack.blood;

    // The burst and the sound start when the hold ends, with their settings in place.
    const ActivationHold hold;
    SceneObject& effect = effects.Create("CombatEffect", LifeSeconds);
    effect.Add<CombatEffects>();
    effect.SetPosition(attack.origin);
    if (attack.hit)
        AddBurst(effect, attack, style);
    if (attack.action == CombatAction::Shoot) {
        AddStreak(effect, attack, style);
        SceneObject& shot = effect.CreateChild("Shot");
        shot.SetPosition(ShotHeardFrom(attack));
        AddSound(shot, style.shot, 0.7f);
    } else {
        AddSound(effect, style.impact, 0.43f);
    }
}

int CombatEffects::BloodBursts()
{
    return bloodBursts;
}

} // namespace Zolvan
