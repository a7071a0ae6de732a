/*
 * Gives a character a child capsule that blocks players, and refits it on every late update to
 * whichever component drives the character: an NpcActor first, then an AmbientCitizen, then a
 * NetworkPlayer. These are looked up once, at creation, so one added later goes unnoticed. On a
 * player the same update also poses the visual through a stumble and puts it back afterwards.
 */
#include "game/population/citizens/CitizenCollisionBody.h"

#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Walker.h"
#include "game/characters/body/CharacterVisual.h"
#include "game/characters/body/GroundedBodyPose.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/simulation/NpcActor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

constexpr float LyingLength = 1.5f;
// At average width the lying capsule clears the ground by 0.02 (0.29 - 0.27), and it reaches along
// z from -1.25 to 0.25.
constexpr Vec3 LyingCenter{0, 0.29, -0.5};

} // namespace

void CitizenCollisionBody::ConfigureLayers()
{
    // The loop also switches off the layer's collision with itself, so these bodies pass through
    // one another.
    for (int layer = 0; layer < LayerCount; ++layer)
        Physics::SetLayersCollide(Layers::CitizenBody, layer, layer == Layers::Player);
}

void CitizenCollisionBody::OnCreated()
{
    ConfigureLayers();
    npc = Get<NpcActor>();
    scripted = Get<AmbientCitizen>();
    player = Get<NetworkPlayer>();

    SceneObject& solid = Object().CreateChild("SolidCitizenBody");
    solid.SetLayer(Layers::CitizenBody);
    body = solid.Add<CapsuleCollider>();

    // The walker stands inside this capsule and would otherwise collide with its own body.
    if (const Ref<Walker> walker = Get<Walker>())
        Physics::SetPairIgnored(*walker, *body, true);
    if (const auto figure = Object().GetInChildren<CharacterVisual>(Inactive::Include);
        player && figure) {
        visual = figure->Object();
        standingPosition = visual->LocalPosition();
        fallMotion.emplace(*visual);
    }
    // Fits the capsule at once, so that it does not start with a default shape.
    OnLate();
}

void CitizenCollisionBody::OnLate()
{
    if (npc) {
        FollowActor();
    } else if (scripted) {
        // A passenger's capsule would become part of the car, and prop it up on the road.
        const bool shown = scripted->visual && scripted->visual->ActiveInHierarchy();
        body->SetEnabled(scripted->solid && shown && !Object().GetInParents<RigidBody>());
        Shape(Radius, Height, Vec3::Up * (Height / 2), false);
    } else if (player) {
        FollowPlayer();
        PoseStumble();
    }
}

void CitizenCollisionBody::Shape(float radius, float height, Vec3 center, bool lying) const
{
    // A capsule runs along its own y, so it is its object that lies down.
    const Quat axis = lying ? Quat::AngleAxis(90, Vec3::Right) : Quat::Identity;
    // The centre comes in the owner's space, but the collider wants it in that of its turned
    // object. LyingCenter (0, 0.29, -0.5) becomes (0, -0.5, -0.29).
    center = axis.Inverse() * center;
    // The axis needs no check of its own: lying down or getting up changes the centre too.
    if (body->Radius() == radius && body->Height() == height && body->Center() == center)
        return;
    body->Object().SetLocalRotation(axis);
    body->SetRadius(radius);
    body->SetHeight(height);
    body->SetCenter(center);
}

void CitizenCollisionBody::FollowActor() const
{
    body->SetEnabled(npc->Scheduled());
    // A standing actor of height 1.1 gets a length of 1.958 and a centre at half of that, so the
    // capsule's foot stays on the ground.
    const float length = (npc->Down() ? LyingLength : Height) * npc->height;
    Shape(Radius * npc->width, length, npc->Down() ? LyingCenter : Vec3::Up * (length / 2),
          npc->Down());
}

/// The owner's walker is solid by itself. This body stands in for it everywhere else.
void CitizenCollisionBody::FollowPlayer() const
{
    const Walker& walker = Require<Walker>();
    const Ref<NetworkHealth> health = Get<NetworkHealth>();
    // A player without a health component counts as alive.
    body->SetEnabled(player->IsSpawned() && !walker.Enabled() && !player->InTransport() &&
                     (!health || health->IsAlive()));
    Shape(walker.Radius(), walker.Height(), walker.Center(), false);
}

void CitizenCollisionBody::PoseStumble()
{
    const Ref<NetworkCombat> combat = Get<NetworkCombat>();
    // fallMotion is made together with visual, so this check covers both.
    if (!combat || !visual)
        return;

    if (!combat->Stumbling()) {
        const Ref<NetworkHealth> health = Get<NetworkHealth>();
        // The exchange makes this happen once per stumble. A player who died in the fall is not
        // stood up again.
        if (std::exchange(wasFalling, false) && (!health || health->IsAlive()))
            visual->SetLocalPose(standingPosition, Quat::Identity);
        return;
    }

    if (!std::exchange(wasFalling, true)) {
        fallMotion->Begin(0);
        // The facing is kept from the first frame of the fall, so turning the player afterwards
        // does not swing the falling body round.
        fallFacing = Rotation();
    }
    const float elapsed = combat->FallElapsed();
    const float recovery = combat->FallRecovery();
    fallMotion->Apply(elapsed, recovery, false, standingPosition, false);
    // Reads the local rotation that Apply has just left and lays it over the kept facing, so it
    // must come after Apply.
    visual->SetRotation(HumanFallMotion::Facing(fallFacing, combat->FallYaw(), elapsed) *
                        visual->LocalRotation());
    GroundedBodyPose::Place(*visual, 1, elapsed < 1 || recovery > 0);
}

} // namespace Zolvan
