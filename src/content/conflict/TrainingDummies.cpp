/*
 * Places a row of training dummies on the map, each a networked object with health, a hitbox, a
 * label and a combat target component. Two meshes, body and base, are built on the first call and
 * shared by the whole row. The target component gets the body and the label, so these must be made
 * before they are assigned.
 */
#include "content/conflict/CityConflict.h"
#include "content/conflict/Fittings.h"
#include "content/kit/Kit.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/WorldText.h"
#include "game/conflict/combat/CombatTrainingTarget.h"
#include "game/conflict/health/NetworkHealth.h"

namespace Zolvan {
namespace {

constexpr Vec3 Places[] = {{-20, 0, -208}, {-15, 0, -208}, {-10, 0, -208}};

void DrawDummy(MeshBuilder& mesh)
{
    constexpr Color Canvas = Color::Hex(0xd9b382);
    mesh.Use(Surface::Metal, Color::Grey(0.35f)).Cylinder({}, 0.04f, 0.8f, 8);
    for (int coil = 0; coil < 5; ++coil)
        mesh.Torus({0, 0.14 + 0.05 * coil, 0}, 0.07f, 0.014f, 10);

    mesh.Use(Surface::Matte, Canvas)
        .Sphere({0, 1.66, 0}, 0.125f, 14)
        .Cylinder({0, 1.45, 0}, 0.06f, 0.12f);
    for (const float side : {-1.0f, 1.0f})
        mesh.Capsule({side * 0.24f, 1.4, 0}, {side * 0.33f, 1.12, 0.03}, 0.075f, 0.06f);
    {
        // The block ends this flattened frame before the chest target is drawn, which would
        // otherwise be squashed too.
        const auto torso = mesh.At({}, Quat::Identity, {1, 1, 0.7});
        mesh.Lathe({}, {{0, 0.68}, {0.19, 0.7}, {0.2, 0.95}, {0.26, 1.3}, {0.22, 1.45}, {0, 1.5}});
        mesh.Tint(Color::Hex(0x4a3424)).Torus({0, 0.9, 0}, 0.2f, 0.025f);
    }

    const auto chest = mesh.At({0, 1.24, 0.14}, Quat::Euler(90, 0, 0));
    // The discs shrink from 0.135 to 0.09 and 0.045 in radius, while each is 0.003 thicker than
    // the last. The smaller one therefore shows in front of the larger instead of sharing its
    // face.
    for (int ring = 0; ring < 3; ++ring)
        mesh.Tint(ring == 1 ? Color::Grey(0.96f) : Color::Hex(0xd2382f))
            .Cylinder({}, 0.135f - 0.045f * ring, 0.04f + 0.003f * ring, 18);
}

void DrawBase(MeshBuilder& mesh)
{
    mesh.Use(Surface::Matte, Color::Grey(0.17f)).Cone({}, 0.42f, 0.11f, 18, 0.3f);
}

} // namespace

void AddTrainingDummies(SceneObject& map)
{
    static const auto body = Kit::MakeMesh("TrainingDummy", DrawDummy);
    static const auto base = Kit::MakeMesh("TrainingDummyBase", DrawBase);

    int index = 0;
    for (const Vec3 place : Places) {
        SceneObject& dummy = map.CreateChild(fmt::format("CombatTrainer{}", index++), place);
        dummy.Add<NetworkObject>();
        dummy.Add<NetworkHealth>();
        Fittings::AddHitbox(dummy, 0.35f);
        Kit::AddMesh(dummy, "Base", base);

        CombatTrainingTarget& target = dummy.Add<CombatTrainingTarget>();
        // Only the body is handed over as the visual. The base is a separate child, so moving the
        // visual leaves it standing.
        target.visual = Kit::AddMesh(dummy, "Body", body).Object();
        target.label = Fittings::AddLabel(dummy, "", 2.15f, 0.15f, Color::Hex(0xfff1d0));
        Kit::HideBeyond(dummy, 90);
    }
}

} // namespace Zolvan
