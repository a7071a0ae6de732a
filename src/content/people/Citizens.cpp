/*
 * Turns a CitizenPlan into a working citizen. AddCitizen makes the child object, BuildCitizen
 * gives it a rig, props and size, and AnimateAsCitizen copies the plan's behaviour onto the root
 * and, for a disturbable citizen, adds the actor and hitbox. Behaviour and collision sit on the
 * root while looks sit on the child rig, so scaling or lowering the rig leaves the capsule as it
 * is.
 */
#include "content/people/Citizens.h"

#include "content/people/CitizenProps.h"
#include "engine/physics/CapsuleCollider.h"
#include "game/conflict/combat/CombatHitbox.h"
#include "game/population/citizens/CitizenCollisionBody.h"
#include "game/population/citizens/NpcAppearanceStamp.h"
#include "game/population/simulation/NpcActor.h"
#include "game/shared/Layers.h"

namespace Zolvan {
namespace {

/// The scales of the city's five body types.
constexpr Vec3 Builds[] = {
    {1, 1, 1}, {0.93, 0.96, 0.93}, {1.1, 1.01, 1.12}, {0.97, 1.05, 0.97}, {1.06, 0.95, 1.08}};
constexpr float WomansScale = 0.965f;
/// How far a lounger's rig is lowered, to sit at the height of a bench.
constexpr float SittingDrop = 0.38f;

// Both the rig's scale and the actor's `bodyType` come from here, so they agree. Number 7 gives
// index 2, the broad build.
int BodyType(const CitizenPlan& plan)
{
    return Math::Wrap(plan.number, std::size(Builds));
}

void AddActor(SceneObject& root, const CitizenPlan& plan)
{
    root.SetLayer(Layers::Player);
    auto& hitbox = root.Add<CapsuleCollider>();
    hitbox.SetTrigger(true);
    hitbox.SetRadius(0.3f);
    hitbox.SetHeight(CitizenCollisionBody::Height);
    // Half the height up, so that the capsule stands on the root's origin.
    hitbox.SetCenter(Vec3::Up * (CitizenCollisionBody::Height / 2));
    root.Add<CombatHitbox>();

    auto& actor = root.Add<NpcActor>();
    actor.stableId = plan.number;
    actor.bodyType = BodyType(plan);
    actor.bold = plan.bold;
}

} // namespace

AmbientCitizen& AnimateAsCitizen(SceneObject& root, SceneObject& visual, const CitizenPlan& plan)
{
    // Lasts until the return, because components are added first and filled in afterwards. One
    // that came alive at its Add would see default fields, such as an empty route.
    const ActivationHold hold;
    auto& citizen = root.Add<AmbientCitizen>();
    citizen.activity = plan.activity;
    citizen.schedule = plan.schedule;
    citizen.route = plan.route;
    citizen.speed = plan.speed;
    citizen.phase = static_cast<float>(plan.number);
    citizen.pause = plan.pause;
    citizen.visual = visual;
    // Looks the joints up in the rig, so the skeleton must have been built by now.
    citizen.FindJoints(visual);
    if (plan.disturbable)
        AddActor(root, plan);
    return citizen;
}

AmbientCitizen& BuildCitizen(SceneObject& root, const CitizenPlan& plan)
{
    // Covers the props as well, whose sound source is also set up after it is added.
    const ActivationHold hold;
    SceneObject& visual = AddHumanoid(root, "Visual", plan.attire);
    AmbientCitizen& citizen = AnimateAsCitizen(root, visual, plan);
    root.Add<NpcAppearanceStamp>();
    if (plan.backpack)
        CitizenProps::AddBackpack(visual, plan.number);

    // Riders and sitters keep the rig's own size, which scooters and benches are made for.
    if (plan.activity == AmbientActivity::Scooter)
        citizen.wheels = CitizenProps::AddScooter(visual);
    else if (plan.activity == AmbientActivity::Lounge)
        visual.SetLocalPosition(Vec3::Down * SittingDrop);
    else
        visual.SetLocalScale(Builds[BodyType(plan)] * (plan.attire.female ? WomansScale : 1));

    // Props are children of the rig, so they take on its scale. A woman with number 1 is 0.96 *
    // 0.965, about 0.926, of the rig's height, and her phone shrinks with her.
    if (plan.activity == AmbientActivity::Phone)
        CitizenProps::AddPhone(visual);
    if (plan.activity == AmbientActivity::Guitar)
        CitizenProps::AddGuitar(visual);
    return citizen;
}

AmbientCitizen& AddCitizen(SceneObject& parent, std::string name, Vec3 position, float yaw,
                           const CitizenPlan& plan)
{
    return BuildCitizen(parent.CreateChild(std::move(name), position, Quat::FromYaw(yaw)), plan);
}

} // namespace Zolvan
