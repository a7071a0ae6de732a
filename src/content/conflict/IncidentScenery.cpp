/*
 * Builds what is seen and heard at a fire and at a bank robbery. The Draw functions shape meshes
 * in a local frame, and the Add functions hang those meshes, with emitters, lights and colliders,
 * under an object they are given. A fire and a cash desk go under their incident and are returned,
 * so that the caller can switch them. The bank hall goes under the map instead and needs a cash
 * desk that is already in place, since it copies its position and rotation and refers back to it.
 */
#include "content/conflict/IncidentScenery.h"

#include "content/conflict/ConflictSounds.h"
#include "content/conflict/Fittings.h"
#include "content/kit/Kit.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Random.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleEmitter.h"
#include "game/conflict/incidents/BankRobberyPresentation.h"
#include "game/conflict/incidents/CityIncident.h"

namespace Zolvan {
namespace {

constexpr Color Ember = Color::Hex(0xff6a1a);
constexpr Color BankGreen = Color::Hex(0x2f6b57);
constexpr Color Brass = Color::Hex(0xd2a94f);

void DrawCharredPile(MeshBuilder& mesh)
{
    // A fixed seed gives the same pile each time it is drawn.
    Random random("charred pile");
    mesh.Use(Surface::Matte, Color::Grey(0.13f)).Cone({}, 1.1f, 0.1f, 14, 0.6f);
    for (int plank = 0; plank < 11; ++plank) {
        // Eleven steps of 33 degrees make 363, about one full turn, and the random part breaks up
        // the regularity. The angle is counted from the pile's own frame, so the turn must end
        // with each plank and not add up.
        const auto turned = mesh.At({}, plank * 33.0f + random.Range(-10, 10));
        mesh.Use(Surface::Timber, Lerp(Color::Grey(0.1f), Color::Hex(0x5a3a22), random.Value()))
            .Beam({0, 0.05, random.Range(0.6f, 0.95f)},
                  {random.Range(-0.2f, 0.2f), random.Range(0.3f, 0.75f), -0.1}, {0.14, 0.05});
    }
}

void DrawEmbers(MeshBuilder& mesh)
{
    Random random("embers");
    for (int coal = 0; coal < 16; ++coal) {
        // Eight steps of 47 degrees come to 376, so the second eight coals fall 16 degrees beside
        // the first and not on top of them.
        const auto turned = mesh.At({}, coal * 47.0f);
        mesh.Use(Surface::Glowing, Lerp(Ember, Color::Hex(0xffc247), random.Value()))
            .Sphere({0, 0.1, random.Range(0.1f, 0.65f)}, random.Range(0.06f, 0.13f), 6);
    }
}

// Tips an emitter so that its forward axis points up, and gives it the shared material. Rate, size
// and colours are left to the caller.
ParticleEmitter& AddPlume(SceneObject& fire, std::string name, float height)
{
    SceneObject& plume = fire.CreateChild(std::move(name), {0, height, 0},
                                          Quat::LookRotation(Vec3::Up, Vec3::Forward));
    ParticleEmitter& emitter = plume.Add<ParticleEmitter>();
    emitter.SetMainMaterial(Fittings::EffectsMaterial());
    return emitter;
}

void DrawCashDesk(MeshBuilder& mesh)
{
    mesh.Use(Surface::Timber, Color::Hex(0x8a5a36)).Block({-4, 0, -1.3}, {4, 1.02, -0.5});
    mesh.Use(Surface::Glossy, BankGreen).Block({-4.1, 1.02, -1.35}, {4.1, 1.09, -0.42});
    // The posts stand a metre high on the counter top at 1.09, so the rail at 2.09 rests on them.
    // The panes fill only the outer gaps, from 2 to 4 on either side, and leave the middle open
    // for serving.
    for (const float x : {-4.0f, -2.0f, 2.0f, 4.0f})
        mesh.Use(Surface::Metal, Brass).Cylinder({x, 1.09, -0.9}, 0.025f, 1, 8);
    mesh.Rod({-4, 2.09, -0.9}, {4, 2.09, -0.9}, 0.025f);
    for (const float side : {-1.0f, 1.0f}) {
        mesh.Use(Surface::Glass, Color::Hex(0xcfe8ee))
            .Box({side * 3, 1.6, -0.9}, {1.95, 0.95, 0.02});
        mesh.Use(Surface::Matte, Color::Grey(0.16f))
            .BevelBox({side * 1.1f, 1.3, -1.05}, {0.5, 0.34, 0.05}, 0.015f)
            .Box({side * 1.1f, 1.13, -1.05}, {0.16, 0.08, 0.12});
    }
    mesh.Use(Surface::Matte, Color::Hex(0x9fd0a0));
    for (int bundle = 0; bundle < 3; ++bundle)
        mesh.Box({0.2 * bundle - 0.2, 1.11 + 0.01 * bundle, -0.85},
                 {0.16, 0.04 + 0.02 * bundle, 0.08});
}

/// Panelling round the walls, and a runner from the street to the counter.
void DrawHallLining(MeshBuilder& mesh)
{
    constexpr float Side = 7.5f;
    constexpr float Back = -11.5f;
    constexpr float Front = 5.8f;
    // Lines three walls to the given depth and leaves the street side open. The back piece fits
    // between the side pieces, so they don't overlap in the corners.
    const auto band = [&](float bottom, float top, float depth) {
        mesh.Block({-Side, bottom, Back}, {-Side + depth, top, Front})
            .Block({Side - depth, bottom, Back}, {Side, top, Front})
            .Block({-Side + depth, bottom, Back}, {Side - depth, top, Back + depth});
    };
    mesh.Use(Surface::Timber, Color::Hex(0x8a5a36));
    band(0, 1.2f, 0.05f);
    mesh.Use(Surface::Plaster, BankGreen);
    band(1.2f, 5.4f, 0.03f);
    mesh.Use(Surface::Metal, Brass);
    // At 0.07 the brass stands out from both the timber, 0.05 deep, and the plaster, 0.03 deep,
    // and so covers the joint at 1.2.
    band(1.17f, 1.23f, 0.07f);
    band(5.37f, 5.45f, 0.07f);

    mesh.Use(Surface::Plaster, Color::Hex(0xf3ecdc));
    // Pilasters at z -9, -4.5, 0 and 4.5. They are centred on the wall's plane, so 0.12 of their
    // depth shows, enough to stand out from the brass bands.
    for (float z = Back + 2.5f; z < Front; z += 4.5f)
        for (const float x : {-Side, Side})
            mesh.Box({x, 3, z}, {0.24, 6, 0.7});
    mesh.Use(Surface::Matte, Brass).Block({-1.3, 0, -0.4}, {1.3, 0.012, Front});
    // Narrower by 0.15 on either side and 6 mm higher than the brass beneath, which leaves a brass
    // border and keeps the two surfaces from flickering.
    mesh.Tint(Color::Hex(0x8c2a2e)).Block({-1.15, 0, -0.3}, {1.15, 0.018, Front - 0.1f});
}

/// Its door faces +z.
void DrawVault(MeshBuilder& mesh)
{
    mesh.Use(Surface::Glossy, Color::Grey(0.24f)).Block({-3, 0, 0}, {3, 4.2, 0.15});
    // In the door's frame y points out of the wall, so heights below are distances towards the
    // room. The disc of 0.3 thus stands 0.18 proud of the ring behind it.
    const auto door = mesh.At({0, 1.8, 0.15}, Quat::Euler(90, 0, 0));
    mesh.Use(Surface::Metal, Color::Grey(0.5f)).Cylinder({}, 1.6f, 0.12f, 24);
    mesh.Tint(Color::Grey(0.8f)).Cylinder({}, 1.35f, 0.3f, 24);
    mesh.Tint(Brass).Torus({0, 0.42, 0}, 0.5f, 0.035f).Cylinder({}, 0.12f, 0.46f);
    for (int spoke = 0; spoke < 6; ++spoke) {
        // Turns about the door's axis, within its frame. Each turn carries a spoke of the wheel
        // and, further out at 1.15, a bolt on the disc's face.
        const auto turned = mesh.At({}, spoke * 60.0f);
        mesh.Rod({0, 0.42, 0}, {0, 0.42, 0.68}, 0.025f).Cylinder({0, 0.3, 1.15}, 0.07f, 0.04f, 8);
    }
}

} // namespace

SceneObject& AddFire(SceneObject& incident)
{
    // Fires share these meshes, which are built when the first one is added.
    static const auto pile = Kit::MakeMesh("CharredPile", DrawCharredPile);
    static const auto embers = Kit::MakeMesh("Embers", DrawEmbers);
    SceneObject& fire = incident.CreateChild("Flames");
    Kit::AddMesh(fire, "CharredPile", pile);
    Kit::AddMesh(fire, "Embers", embers);

    ParticleEmitter& flames = AddPlume(fire, "Tongues", 0.3f);
    flames.rate = 70;
    flames.radius = 0.55f;
    flames.lifetime = {0.55f, 1};
    flames.speed = {1.2f, 2.2f};
    flames.size = {0.55f, 0.95f};
    flames.growth = 0.25f;
    flames.flutter = 0.35f;
    flames.color = {1, 0.78f, 0.22f, 0.9f};
    flames.endColor = {0.95f, 0.2f, 0.04f, 0.25f};

    // Smoke starts above the flames. It lives longer and grows more than they do, and it fades to
    // nothing, so its few puffs vanish without an edge.
    ParticleEmitter& smoke = AddPlume(fire, "Smoke", 1.9f);
    smoke.rate = 7;
    smoke.radius = 0.3f;
    smoke.coneAngle = 9;
    smoke.lifetime = {3, 4.5f};
    smoke.speed = {1.3f, 2};
    smoke.size = {0.7f, 1.1f};
    smoke.growth = 3;
    smoke.flutter = 0.3f;
    smoke.color = {0.17f, 0.16f, 0.16f, 0.5f};
    smoke.endColor = {0.5f, 0.5f, 0.5f, 0};

    Light& glow = fire.CreateChild("Glow", {0, 1.2, 0}).Add<Light>();
    glow.color = Ember;
    glow.intensity = 2;
    glow.range = 9;
    return fire;
}

SceneObject& AddCashDesk(SceneObject& incident)
{
    // Matches the timber body in width and depth and nearly reaches the top. Panes, posts and
    // screens get no collider here.
    Kit::AddSolid(incident, "BankCounter", {0, 0.54, -0.9}, {8, 1.08, 0.8});
    return Kit::AddModel(incident, "CashDesk", DrawCashDesk).Object();
}

void AddBankHall(SceneObject& map, CityIncident& cashDesk)
{
    static const auto lamp = Kit::MakeMesh("AlarmLamp", [](MeshBuilder& mesh) {
        mesh.Capsule({0, -0.06, 0}, {0, 0.06, 0}, 0.12f, 0.12f, 16);
    });
    static const auto lampGlass = Material::Create("AlarmLamp", Shaders::Unlit);

    // A child of the map and not of the incident's visual, so the hall stays in view while the
    // desk is switched off.
    SceneObject& hall = map.CreateChild("BankHall", cashDesk.Position(), cashDesk.Rotation());
    Kit::HideBeyond(Kit::AddModel(hall, "Lining", DrawHallLining).Object(), 55);
    Kit::AddModel(hall, "Vault", DrawVault, {0, 0, -11.5});
    // Reaches from the back wall at -11.5 to -10.9, about as far out as the door's hub, so nobody
    // walks into the wheel.
    Kit::AddSolid(hall, "VaultCollision", {0, 1.8, -11.2}, {3.2, 3.6, 0.6});
    Light& ceiling = hall.CreateChild("CeilingLight", {0, 5, -1}).Add<Light>();
    ceiling.color = Color::Hex(0xfff1d0);
    ceiling.intensity = 1.6f;
    ceiling.range = 16;

    BankRobberyPresentation& alarm = hall.Add<BankRobberyPresentation>();
    alarm.incident = cashDesk;
    // Two lamps hang beyond the front corners of the lining, and two sit on the counter's inner
    // posts, whose tops are at 2.09.
    for (const Vec3 place :
         {Vec3{-7.75, 4.6, 6.1}, Vec3{7.75, 4.6, 6.1}, Vec3{-2, 2.25, -0.9}, Vec3{2, 2.25, -0.9}})
        alarm.alarmLamps.emplace_back(Kit::AddMesh(hall, "AlarmLamp", lamp, {lampGlass}, place));

    AudioSource& bell = hall.Add<AudioSource>();
    bell.clip = ConflictSounds::BankAlarm();
    bell.loop = bell.spatial = true;
    bell.minDistance = 6;
    bell.maxDistance = 45;
    // The bell is only set up here; the presentation receives it together with the lamps.
    alarm.alarmSound = bell;
}

} // namespace Zolvan
