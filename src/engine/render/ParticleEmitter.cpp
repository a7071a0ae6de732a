/*
 * Simulates particles and writes them as quads into one mesh, refilled on each MeshFor call.
 * OnEnabled only marks a start as pending; the next OnFrame may turn it into Play, then ages and
 * moves the live particles, drops the dead and emits what the rate has built up.
 */
#include "engine/render/ParticleEmitter.h"

#include "engine/core/Random.h"
#include "engine/render/CameraView.h"
#include "engine/render/QuadWriter.h"

namespace Zolvan {
namespace {

constexpr float EarthGravity = 9.81f;

float Draw(ParticleEmitter::Range range)
{
    return Random::Shared().Range(range.low, range.high);
}

/// Evenly spread over a disc of radius 1 in the xy plane.
Vec3 InUnitDisc()
{
    const float turn = Random::Shared().Range(0, Math::Tau);
    // Area grows with the square of the radius, so the root keeps points from crowding at the
    // centre: a value of 0.25 lands at radius 0.5.
    return Vec3(std::cos(turn), std::sin(turn), 0) * std::sqrt(Random::Shared().Value());
}

} // namespace

void ParticleEmitter::Play()
{
    playPending = false;
    emitting = true;
    elapsed = 0;
    Emit(burst);
}

void ParticleEmitter::Stop()
{
    playPending = false;
    emitting = false;
}

void ParticleEmitter::StopAndClear()
{
    Stop();
    particles.clear();
    owed = 0;
}

Bounds ParticleEmitter::WorldBounds() const
{
    Bounds bounds = Bounds::Empty();
    if (particles.empty())
        return bounds;
    for (const Particle& particle : particles)
        bounds.Include(particle.position);
    // A growth below 1 counts as 1, because such a particle is largest at birth.
    return bounds.Grown(size.high * std::max(growth, 1.0f) + speed.high * streakSeconds);
}

void ParticleEmitter::OnEnabled()
{
    Renderer::OnEnabled();
    playPending = true;
}

void ParticleEmitter::OnDisabled()
{
    Renderer::OnDisabled();
    StopAndClear();
}

void ParticleEmitter::OnFrame()
{
    // The flag is cleared even when playOnEnable is off, so switching that on later starts nothing
    // until the next enabling. A burst emitted here is already aged and moved by this frame's
    // delta.
    if (std::exchange(playPending, false) && playOnEnable)
        Play();

    const float seconds = Clock::Delta();
    for (Particle& particle : particles) {
        particle.remaining -= seconds;
        particle.velocity.y -= gravity * EarthGravity * seconds;
        particle.position += particle.velocity * seconds;
        if (flutter > 0) {
            // The seed shifts the phase, so that neighbours do not sway in step.
            const float phase = particle.remaining * 1.7f + float(particle.seed % 64);
            particle.position +=
                Vec3(std::sin(phase), 0, std::cos(phase * 0.8f)) * (flutter * seconds);
        }
    }
    // Done before emission, so that the dead free their places under maximumParticles.
    std::erase_if(particles, [](const Particle& particle) { return particle.remaining <= 0; });

    if (!emitting)
        return;
    // At a rate of 10, a frame of 0.25 seconds adds 2.5: two are emitted and 0.5 carries over.
    // Particles that Emit leaves out at the maximum are deducted too, so no backlog forms.
    owed += rate * seconds;
    const int due = int(owed);
    owed -= due;
    Emit(due);
    elapsed += seconds;
    emitting = loop || elapsed < duration;
}

void ParticleEmitter::Emit(int count)
{
    const Pose pose = Object().WorldPose();
    const float spread = Math::Radians(coneAngle);
    for (int i = 0; i < count && int(particles.size()) < maximumParticles; ++i) {
        const Vec3 disc = InUnitDisc();
        const Vec3 inBox(Draw({-0.5f, 0.5f}), Draw({-0.5f, 0.5f}), Draw({-0.5f, 0.5f}));
        // One disc point sets both the start and the lean, so particles near the rim lean out
        // most. With a coneAngle of 30, a point at length 0.5 tilts by 15 degrees.
        const float tilt = spread * disc.Length();
        const Vec3 direction = disc.Normalized() * std::sin(tilt) + Vec3::Forward * std::cos(tilt);
        const float life = Draw(lifetime);
        particles.push_back({pose.ToWorld(boxSize == Vec3::Zero ? disc * radius : inBox * boxSize),
                             pose.rotation * direction * Draw(speed), Draw(size), life, life,
                             nextSeed++});
    }
}

const std::shared_ptr<Mesh>& ParticleEmitter::MeshFor(const CameraView& view)
{
    QuadWriter quads(sprites);
    for (const Particle& particle : particles) {
        // Runs from 0 at birth to 1 at death: a lifetime of 4 with 1 remaining gives 0.75.
        const float age = Math::InverseLerp(particle.lifetime, 0, particle.remaining);
        const float half = particle.size * Math::Lerp(1, growth, age) / 2;
        // Corners are relative to the camera's position, so the mesh suits only the view it was
        // written for.
        const Vec3 middle = particle.position - view.position;
        Vec3 across = view.right * half;
        Vec3 along = view.up * half;
        if (streakSeconds > 0) {
            along = particle.velocity * (streakSeconds / 2);
            // Being perpendicular to both the flight and the line of sight, this turns the
            // streak's broad side to the camera.
            across = Cross(along, middle).Normalized() * half;
        }

        const Color32 tint = endColor ? Lerp(color, *endColor, age) : color;
        quads.Corner(middle - across - along, {0, 0}, tint);
        quads.Corner(middle - across + along, {0, 1}, tint);
        quads.Corner(middle + across + along, {1, 1}, tint);
        quads.Corner(middle + across - along, {1, 0}, tint);
    }
    return sprites;
}

} // namespace Zolvan
