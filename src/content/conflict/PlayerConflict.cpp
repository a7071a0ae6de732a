/*
 * Fits a player's scene object with the components and props for health, combat and city roles. A
 * joint search over the rig comes first, then three helpers add components to the root and hand
 * them the visual, the joints and the props they act on. Props hang from the head or an elbow and
 * start switched off, as does the label for an unconscious player. The joints must be found before
 * the combat and role steps, which dereference the elbows.
 */
#include "content/conflict/PlayerConflict.h"

#include "content/conflict/ConflictSounds.h"
#include "content/conflict/Fittings.h"
#include "content/conflict/RoleProps.h"
#include "content/conflict/Weapons.h"
#include "content/kit/Kit.h"
#include "content/session/Usables.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/WorldText.h"
#include "game/characters/body/HumanJoints.h"
#include "game/conflict/combat/CombatPresentation.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/health/PlayerLifePresentation.h"
#include "game/conflict/health/PlayerReviveInteractable.h"
#include "game/conflict/roles/CityRolePresentation.h"
#include "game/conflict/roles/NetworkCityRole.h"

namespace Zolvan {
namespace {

/// The middle of a fist, from its elbow.
constexpr Vec3 Fist{0, -0.315, 0.005};

// The mesh is shared through its pointer, while the object is new for each call and takes the
// mesh's name. It starts inactive, so it stays unseen until something switches it on.
SceneObject& AddProp(SceneObject& joint, const std::shared_ptr<Mesh>& mesh, Vec3 position = {})
{
    SceneObject& prop =
        Kit::AddMesh(joint, mesh->Name(), mesh, Materials::Palette(), position).Object();
    prop.SetActive(false);
    return prop;
}

/// Upright and pointing ahead when the forearm is level.
SceneObject& AddHeldProp(SceneObject& elbow, const std::shared_ptr<Mesh>& mesh)
{
    SceneObject& prop = AddProp(elbow, mesh, Fist);
    // The forearm runs along -y of the elbow, so raising it level turns the joint by -90 degrees
    // about x. This turn cancels that, which leaves the prop's +y up and its +z ahead.
    prop.SetLocalRotation(Quat::Euler(90, 0, 0));
    return prop;
}

void AddHealth(SceneObject& root, SceneObject& visual)
{
    NetworkHealth& health = root.Add<NetworkHealth>();
    Fittings::AddHitbox(root, 0.3f);

    // Beside the visual, so that it stays upright when the body lies down, and wide enough
    // to be found by someone who looks at the chest rather than at the feet.
    SceneObject& helpPoint = root.CreateChild("HelpPoint", {0, 1, 0});
    // The box reaches 1.3 to either side and from 0.3 to 1.7 in height, as the point sits 1 above
    // the root.
    AddPickTrigger(helpPoint, {}, {2.6, 1.4, 2.6});
    PlayerReviveInteractable& revival = root.Add<PlayerReviveInteractable>();
    revival.health = health;
    revival.interactionPoint = helpPoint;

    PlayerLifePresentation& life = root.Add<PlayerLifePresentation>();
    life.health = health;
    life.visual = visual;
    life.worldLabel =
        Fittings::AddLabel(root, "Без сознания", 1.1f, 0.16f, Color::Hex(0xff8a70)).Object();
    life.worldLabel->SetActive(false);
}

void AddCombat(SceneObject& root, SceneObject& visual, const HumanJoints& joints)
{
    root.Add<NetworkCombat>();
    CombatPresentation& poses = root.Add<CombatPresentation>();
    poses.visual = visual;
    poses.leftArm = joints.leftArm;
    poses.rightArm = joints.rightArm;
    poses.leftElbow = joints.leftElbow;
    poses.rightElbow = joints.rightElbow;
    poses.rightLeg = joints.rightLeg;
    poses.rightKnee = joints.rightKnee;
    poses.pistol = AddHeldProp(*joints.rightElbow, WeaponMesh(WeaponCatalog::PersonalPistol));
    // Replaces the name that AddProp took from the weapon's mesh, which contains the catalog id.
    poses.pistol->SetName("PracticePistol");
    poses.effectsMaterial = Fittings::EffectsMaterial();
    poses.shotSound = ConflictSounds::Shot();
    poses.hitSound = ConflictSounds::Hit();
}

void AddRole(SceneObject& root, SceneObject& visual, const HumanJoints& joints)
{
    root.Add<NetworkCityRole>();
    CityRolePresentation& look = root.Add<CityRolePresentation>();
    SceneObject& head = *visual.Find("HeadRig");
    look.policeCap = AddProp(head, RoleProps::PoliceCap());
    look.fireHelmet = AddProp(head, RoleProps::FireHelmet());
    look.extinguisher = AddHeldProp(*joints.rightElbow, RoleProps::Extinguisher());
    look.medicalBag = AddHeldProp(*joints.leftElbow, RoleProps::MedicalBag());
    // Without the turn of AddHeldProp this bag continues the line of the forearm, so it is upright
    // when the arm hangs down.
    look.lootBag = AddProp(*joints.leftElbow, RoleProps::LootBag(), Fist);
    look.leftArm = joints.leftArm;
    look.rightArm = joints.rightArm;
    look.leftElbow = joints.leftElbow;
    look.rightElbow = joints.rightElbow;
    look.water = Fittings::AddWaterJet(root, "WaterJet");
}

} // namespace

void AddConflictToPlayer(SceneObject& root)
{
    // This child, and the HeadRig that AddRole looks up inside it, must exist by now: both results
    // of Find are dereferenced at once.
    SceneObject& visual = *root.Find("Visual");
    HumanJoints joints;
    joints.FindJoints(visual);
    AddHealth(root, visual);
    AddCombat(root, visual, joints);
    AddRole(root, visual, joints);
}

} // namespace Zolvan
