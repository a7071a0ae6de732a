/*
 * Each late frame reads the character's injuries, throws a piece for every limb that has just come
 * off, swaps the garment meshes for cut ones and bends hurt limbs. `presented` keeps the mask of
 * the frame before, and the difference from it is what is new. `Cut` works both ways: a mask of 0
 * brings the original mesh back.
 */
#include "game/conflict/health/InjuryPresentation.h"

#include "engine/render/Graphics.h"
#include "engine/render/SkinRenderer.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/Staging.h"
#include "game/conflict/health/DetachedLimb.h"
#include "game/conflict/health/LimbMeshes.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/population/simulation/NpcActor.h"

namespace Zolvan {
namespace {

constexpr std::string_view JointPaths[LimbInjury::LimbCount] = {"leftArm/Elbow", "rightArm/Elbow",
                                                                "leftLeg/Knee", "rightLeg/Knee"};

/// A garment's mesh is built when it is first asked about, so ask only once a limb is off.
bool CanBeCut(const std::shared_ptr<Mesh>& mesh)
{
    return mesh && mesh->Data().bindPoses.size() == LimbMeshes::RigBones;
}

} // namespace

void InjuryPresentation::Ensure(SceneObject& model)
{
    if (Graphics::Available())
        model.GetOrAdd<InjuryPresentation>();
}

void InjuryPresentation::OnCreated()
{
    health = Object().GetInParents<NetworkHealth>();
    npc = Object().GetInParents<NpcActor>();
    seat = Object().GetInParents<VehicleSeat>();
    // Inactive garments are included, so a level of detail that is switched on later is already
    // cut.
    for (const auto& renderer : Object().GetAllInChildren<SkinRenderer>(Inactive::Include)) {
        if (renderer->Name().starts_with("GarmentLOD"))
            slots.push_back({.renderer = renderer, .original = renderer->mesh});
    }
}

LimbInjury InjuryPresentation::CurrentInjuries()
{
    // A model in a vehicle shows the injuries of whoever drives, so the health is looked up anew
    // each time. An empty seat leaves it null.
    if (seat)
        health = seat->Driver() ? seat->Driver()->Get<NetworkHealth>() : nullptr;
    if (health)
        return health->Injuries();
    return npc ? npc->State().injuries : LimbInjury();
}

void InjuryPresentation::OnLate()
{
    const LimbInjury injuries = CurrentInjuries();
    // With 0001 shown and 0101 severed, 0100 is new. On the first frame nothing is, so a limb lost
    // earlier is cut without being thrown.
    const uint8_t newlySevered = presented ? injuries.severed & ~*presented : 0;
    if (newlySevered && !slots.empty() && !KremlinPeaceZone::Contains(Position()))
        ThrowLimbs(newlySevered);
    // Has to follow `ThrowLimbs`, which leaves the first garment whole.
    for (Slot& slot : slots)
        Cut(slot, injuries.severed);
    presented = injuries.severed;

    const bool lying =
        (health && !health->IsAlive()) || (npc && npc->State().mood == NpcMood::Down);
    if (!lying && !seat)
        BendLimbs(injuries.Hurt());
}

void InjuryPresentation::OnDisabled()
{
    // Gives the renderers their own meshes back. With `presented` empty, enabling the model again
    // throws nothing.
    for (Slot& slot : slots)
        Cut(slot, 0);
    presented.reset();
}

void InjuryPresentation::ThrowLimbs(uint8_t limbs)
{
    Slot& slot = slots.front();
    // The lost limb must still be in the mesh when it is baked and sliced, so earlier cuts are
    // undone first.
    Cut(slot, 0);
    if (!slot.renderer || !CanBeCut(slot.original))
        return;

    const MeshData posed = slot.renderer->Bake();
    // Without an NPC's impulse to go by, the piece is thrown backwards.
    const Vec3 impact = npc ? npc->State().impulse : Object().Forward() * -3;
    for (int limb = 0; limb < LimbInjury::LimbCount; ++limb) {
        const uint8_t bit = LimbInjury::Bit(limb);
        if (limbs & bit)
            DetachedLimb::Spawn(*slot.renderer,
                                LimbMeshes::Slice(*slot.original, bit, true, &posed), impact, limb);
    }
}

void InjuryPresentation::Cut(Slot& slot, uint8_t severed)
{
    if (!slot.renderer)
        return;
    std::shared_ptr<Mesh>& shown = slot.renderer->mesh;
    // If the renderer's mesh is not the one set here, something else has replaced it. That mesh
    // becomes the new original with a mask of 0, so the cut is made again from it.
    if (shown != (slot.cut ? slot.cut : slot.original))
        slot = {.renderer = slot.renderer, .original = shown};
    if (severed == slot.mask)
        return;

    // Noted even if the mesh cannot be cut, so the attempt is not repeated every frame.
    slot.mask = severed;
    slot.cut = severed && CanBeCut(slot.original)
                   ? LimbMeshes::Slice(*slot.original, severed, false)
                   : nullptr;
    shown = slot.cut ? slot.cut : slot.original;
}

void InjuryPresentation::BendLimbs(uint8_t limbs)
{
    for (int limb = 0; limb < LimbInjury::LimbCount; ++limb) {
        const Ref<SceneObject> joint =
            limbs & LimbInjury::Bit(limb) ? Object().Find(JointPaths[limb]) : nullptr;
        if (!joint)
            continue;
        // Arms get a fixed bend, while a leg is turned three quarters of the way to 14 degrees and
        // keeps some of its current movement.
        if (LimbInjury::Bit(limb) & LimbInjury::ArmBits)
            Bend(*joint, -85, 0, limb == LimbInjury::LeftArm ? -8 : 8);
        else
            joint->SetLocalRotation(Slerp(joint->LocalRotation(), Quat::Euler(14, 0, 0), 0.75f));
    }
}

} // namespace Zolvan
