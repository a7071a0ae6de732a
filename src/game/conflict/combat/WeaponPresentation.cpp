/*
 * Each late frame picks the weapon that belongs in the hand, rebuilds its model if the weapon or
 * the hand has changed, then shows or hides it and poses the arms. The rig's `pistol` marks the
 * grip: its parent is the hand, and its local pose is copied to the new model. `shown` and `hand`
 * remember the last build, so a template is loaded only on a change.
 */
#include "game/conflict/combat/WeaponPresentation.h"

#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/conflict/Staging.h"
#include "game/conflict/combat/CombatPresentation.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/session/player/Engagements.h"
#include "game/session/progression/NetworkProgression.h"

namespace Zolvan {

void WeaponPresentation::OnCreated()
{
    combat = Get<NetworkCombat>();
    rig = Get<CombatPresentation>();
}

void WeaponPresentation::OnLate()
{
    if (!combat || !combat->IsClient() || !rig->pistol)
        return;
    const Ref<NetworkProgression> progression = Get<NetworkProgression>();
    if (progression && progression->ShootingTraining())
        return SetVisible(false);

    // Sparring puts gloves on whatever is equipped, and keeps them visible although training hides
    // other weapons.
    const bool sparring = progression && progression->BoxingTraining();
    const uint16_t id = sparring ? WeaponCatalog::Gloves : combat->Equipped();
    if (id != shown || rig->pistol->Parent() != hand)
        Rebuild(id);

    using enum Engagement;
    const bool visible = shown != 0 && !combat->Stumbling() && !combat->InPeaceZone() &&
                         !Engaged(Object(), {Unconscious, Transport, Swimming}) &&
                         (sparring || !Engaged(Object(), {Training}));
    SetVisible(visible);
    // While an attack is playing, the arms belong to its animation.
    if (visible && !sparring && !rig->IsPlaying())
        PoseHolding();
}

void WeaponPresentation::Rebuild(uint16_t id)
{
    for (const Ref<SceneObject>& old : {model, leftGlove}) {
        if (old)
            old->DestroyNow();
    }
    // Set before the template is loaded, so an id that has none is not tried again every frame.
    shown = id;
    hand = rig->pistol->Parent();
    const auto recipe = Resources::Load<ObjectTemplate>(fmt::format("Arsenal/Weapon{}", id));
    if (!recipe)
        return;

    const Pose grip{rig->pistol->LocalPosition(), rig->pistol->LocalRotation()};
    model = recipe->InstantiateUnder(*hand, grip);
    model->SetName("EquippedWeapon");
    if (id == WeaponCatalog::Gloves) {
        leftGlove = recipe->InstantiateUnder(*rig->leftElbow, grip);
        // The same glove, mirrored across x to fit the left hand.
        leftGlove->SetLocalScale({-1, 1, 1});
    }
}

void WeaponPresentation::SetVisible(bool visible)
{
    if (model)
        model->SetActive(visible);
    if (leftGlove)
        leftGlove->SetActive(visible);
}

void WeaponPresentation::PoseHolding()
{
    const bool firearm = WeaponCatalog::Get(shown).Firearm();
    Bend(*rig->rightArm, firearm ? -70 : -25, 0, 8);
    Bend(*rig->rightElbow, firearm ? -12 : -30);
    const bool twoHanded = firearm || shown == WeaponCatalog::Gloves;
    // Blades leave the left arm as it is, and so does looting, whatever is held.
    if (twoHanded && !Engaged(Object(), {Engagement::Loot})) {
        Bend(*rig->leftArm, -55, 0, -18);
        Bend(*rig->leftElbow, -48);
    }
}

} // namespace Zolvan
