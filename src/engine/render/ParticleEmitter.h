#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

#include <span>

namespace Zolvan {

/// A live particle, in world space.
struct Particle {
    Vec3 position{0, 0, 0};
    Vec3 velocity{0, 0, 0};
    float size = 0;
    /// Seconds.
    float lifetime = 0;
    float remaining = 0;
    /// Tells it from the emitter's other particles.
    uint32_t seed = 0;
};

/// Emits, moves and draws particles, on a material of "Zolvan/Effects". They leave along the
/// object's forward axis and live in world space.
class ParticleEmitter final : public Renderer {
public:
    /// Each particle draws its own value between the two.
    struct Range {
        float low = 0;
        float high = 0;
    };

    bool playOnEnable = true;
    bool loop = true;
    /// Seconds of emission when it does not loop.
    float duration = 1;
    /// Particles a second.
    float rate = 10;
    /// Particles emitted at once by `Play`.
    int burst = 0;
    int maximumParticles = 1000;

    /// They start in a disc of this radius, or in `boxSize` when that is not zero.
    float radius = 0;
    Vec3 boxSize{0, 0, 0};
    /// Degrees by which a particle's direction may differ from forward.
    float coneAngle = 0;

    Range lifetime{1, 1};
    Range speed{1, 1};
    Range size{0.1f, 0.1f};
    /// The share of the Earth's gravity that pulls them.
    float gravity = 0;
    /// Metres a second of sideways flutter.
    float flutter = 0;

    Color color{1, 1, 1, 1};
    /// The colour at the end of a life; `color` throughout when not set.
    std::optional<Color> endColor;
    /// The size at the end of a life, as a multiple of the first.
    float growth = 1;
    /// Draws each as a streak along this many seconds of its flight.
    float streakSeconds = 0;

    void Play();
    /// Ends the emission; live particles fly on.
    void Stop();
    void StopAndClear();

    /// True while it emits or any particle lives.
    bool Playing() const { return emitting || !particles.empty(); }
    std::span<const Particle> Particles() const { return particles; }

    Bounds WorldBounds() const override;

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    const std::shared_ptr<Mesh>& MeshFor(const CameraView& view) override;
    bool FacesCamera() const override { return true; }

    void Emit(int count);

    std::vector<Particle> particles;
    std::shared_ptr<Mesh> sprites;
    bool emitting = false;
    /// Set until the first frame after enabling, so that fields set after adding it count.
    bool playPending = false;
    float elapsed = 0;
    /// The fraction of a particle that the rate has built up.
    float owed = 0;
    uint32_t nextSeed = 1;
};

} // namespace Zolvan
