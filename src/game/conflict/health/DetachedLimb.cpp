/*
 * Makes a loose physics body out of a mesh cut from a character. The piece takes the pose and
 * scale of its source, gets a box from the mesh bounds, and flies off at `LaunchVelocity`. It has
 * eight seconds to live, fewer if it enters the peace zone.
 */
#include "game/conflict/health/DetachedLimb.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinRenderer.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/Transients.h"
#include "game/conflict/health/LimbInjury.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

constexpr double LifeSeconds = 8;
// Keeps the box of a flat slice from becoming too thin to collide well.
constexpr float ThinnestSide = 0.06f;

Transients pieces;
int spawned = 0;

/// 1 for a right limb, -1 for a left one.
float Side(int limb)
{
    return limb == LimbInjury::RightArm || limb == LimbInjury::RightLeg ? 1.0f : -1.0f;
}

} // namespace

int DetachedLimb::Spawned()
{
    return spawned;
}

void DetachedLimb::Spawn(const SkinRenderer& source, std::shared_ptr<Mesh> mesh, Vec3 impact,
                         int limb)
{
    if (mesh->VertexCount() == 0)
        return;

    SceneObject& piece = pieces.Create("DetachedLimb", LifeSeconds);
    piece.SetLayer(Layers::IgnoreRaycast);
    piece.SetPose(source.Object().WorldPose());
    piece.SetLocalScale(source.Object().WorldScale());

    BoxCollider& box = piece.Add<BoxCollider>();
    box.SetCenter(mesh->LocalBounds().Center());
    box.SetSize(Max(mesh->LocalBounds().Size(), Vec3::One * ThinnestSide));
    // Moves the mesh away, so its bounds have to be read before this.
    MeshRenderer::AddTo(piece, std::move(mesh), source.materials);

    const bool arm = LimbInjury::Bit(limb) & LimbInjury::ArmBits;
    RigidBody& body = piece.Add<RigidBody>();
    body.SetMass(arm ? 2 : 4);
    body.continuousCollision = true;
    body.interpolate = true;
    body.angularDamping = 0.45f;
    // Leaves collisions with the environment alone, so pieces do not push characters or one
    // another.
    body.excludedLayers = ~Layers::Mask(Layers::Environment);
    body.SetVelocity(LaunchVelocity(limb, impact, source.Object().Right()));
    body.SetAngularVelocity({-5 * Side(limb), 2, arm ? 4 : -3});

    piece.Add<DetachedLimb>();
    ++spawned;
}

Vec3 DetachedLimb::LaunchVelocity(int limb, Vec3 impact, Vec3 right)
{
    // A level blow gives 0 + 1.8, raised to 2.4; an `impact.y` of 2 gives 3.8, and from 3.2 on it
    // stays at 5. The sign does not matter, so a downward blow lifts too.
    const float lift = Math::Clamp(std::abs(impact.y) + 1.8f, 2.4f, 5);
    return right * (Side(limb) * 1.4f) + ClampLength(impact.Flat(), 10) * 0.85f + Vec3::Up * lift;
}

void DetachedLimb::OnFrame()
{
    if (KremlinPeaceZone::Contains(Position()))
        Object().Destroy();
}

} // namespace Zolvan
