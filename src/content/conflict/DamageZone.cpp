/*
 * Builds a floor grate that does harm, under one networked object. The look, the sparks and the
 * trigger volume take their measures from the same size, so changing it keeps them together,
 * except for the bars' spacing across x.
 */
#include "content/conflict/DamageZone.h"

#include "content/conflict/Fittings.h"
#include "content/kit/Kit.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/ParticleEmitter.h"
#include "game/conflict/health/NetworkDamageZone.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

constexpr Vec3 Center{-6, 0, -6.1};
constexpr Vec3 Size{2, 2, 1.8};
constexpr Color Ember = Color::Hex(0xff5a1f);

void DrawGrate(MeshBuilder& mesh)
{
    mesh.Use(Surface::Matte, Color::Hex(0xf0c020)).Box({0, 0.005, 0}, Size.WithY(0.01f));
    mesh.Use(Surface::Glowing, Ember).Box({0, 0.01, 0}, {Size.x - 0.24f, 0.012, Size.z - 0.24f});
    mesh.Use(Surface::Metal, Color::Grey(0.16f));
    // Eleven bars, centred from -0.8 to 0.8, stay within the glowing plate, which reaches 0.88 to
    // either side.
    for (int bar = -5; bar <= 5; ++bar)
        mesh.Box({bar * 0.16f, 0.018, 0}, {0.07, 0.016, Size.z - 0.2f});
}

} // namespace

void AddDamageZone(SceneObject& room)
{
    SceneObject& zone = room.CreateChild("DamageZone", Center);
    Kit::AddModel(zone, "Grate", DrawGrate);
    Kit::AddSign(zone, "Warning", "ОПАСНО\n−25 в секунду", {0, 1.9, -0.85}, 0, 0.2f, Ember);

    // The emitter is tipped so that its forward axis points up. Its box therefore lies flat, with
    // the grate's depth as its y and no thickness.
    ParticleEmitter& sparks =
        zone.CreateChild("Sparks", {}, Quat::LookRotation(Vec3::Up, Vec3::Forward))
            .Add<ParticleEmitter>();
    sparks.SetMainMaterial(Fittings::EffectsMaterial());
    sparks.boxSize = {Size.x - 0.3f, Size.z - 0.3f, 0};
    sparks.rate = 25;
    sparks.speed = {0.5f, 1.2f};
    sparks.size = {0.03f, 0.07f};
    sparks.color = Ember;
    sparks.endColor = Ember.WithAlpha(0);

    zone.SetLayer(Layers::IgnoreRaycast);
    zone.Add<NetworkObject>();
    BoxCollider& volume = zone.Add<BoxCollider>();
    volume.SetTrigger(true);
    volume.SetSize(Size);
    // Half the height lifts the box to stand on the floor instead of being sunk halfway into it.
    volume.SetCenter(Vec3::Up * Size.y / 2);
    zone.Add<NetworkDamageZone>();
}

} // namespace Zolvan
