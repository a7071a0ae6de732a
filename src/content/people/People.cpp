/*
 * Connects the people content with the game. RegisterPeople tells Resources how to build each
 * catalog, and AddBodyToPlayer later assembles a player's body, which needs the look catalog and
 * so must come after registration. The implants are modelled here too: each is added switched off
 * and handed to CyberwarePresentation in a list for its body part.
 */
#include "content/people/People.h"

#include "content/kit/Kit.h"
#include "content/people/Cloths.h"
#include "content/people/Humanoid.h"
#include "content/people/LineUps.h"
#include "content/people/faces/Complexions.h"
#include "content/people/faces/Faces.h"
#include "content/people/garments/Garments.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/characters/appearance/BodyShapePresentation.h"
#include "game/characters/appearance/CharacterCustomizationCatalog.h"
#include "game/characters/appearance/CharacterLookCatalog.h"
#include "game/characters/appearance/CharacterLookPresentation.h"
#include "game/characters/appearance/CitizenFaceCatalog.h"
#include "game/characters/appearance/CyberwarePresentation.h"
#include "game/characters/appearance/GarmentCatalog.h"
#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/characters/body/CharacterVisual.h"
#include "game/population/dialogue/NpcDialogue.h"

namespace Zolvan {
namespace {

// Makes one look per face, in the order of the face catalog, so an index means the same person in
// both. It reads that catalog through Resources, which must therefore know it by the time this
// runs.
std::shared_ptr<CharacterLookCatalog> BuildLookCatalog()
{
    auto catalog = std::make_shared<CharacterLookCatalog>();
    // One copy under its own name serves all looks and leaves the shared base jacket untouched.
    const auto jacket = Cloths::BaseJacket()->Copy("ProfileJacket");
    for (const CitizenFaceLook& face :
         Resources::Require<CitizenFaceCatalog>(CitizenFaceCatalog::Path)->looks)
        catalog->looks.push_back(
            {{{"RenderTorso", PlainTorso(), {jacket}}}, face.hair.front(), face.hairMaterial});
    // The preview is a rig with default attire, still to be dressed.
    catalog->preview = std::make_shared<ObjectTemplate>(
        "CharacterPreview", [](SceneObject& root) { BuildHumanoid(root); });
    return catalog;
}

std::shared_ptr<CharacterCustomizationCatalog> BuildPalette()
{
    return std::make_shared<CharacterCustomizationCatalog>(
        CharacterCustomizationCatalog{Complexions::Skins(), Complexions::HairColors()});
}

/// A steel plate with a glowing seam, which faces +z.
Ref<Renderer> AddImplant(SceneObject& parent, const std::string& name, Vec3 position, Vec2 size)
{
    auto& implant = Kit::AddModel(
        parent, name,
        [size](MeshBuilder& mesh) {
            mesh.Use(Surface::Metal, Color::Hex(0x8e99a6))
                .BevelBox({}, {size.x, size.y, 0.03}, 0.01f);
            // Centred on the plate's front face at 0.015, so half its depth, 0.002, stands out. On
            // a plate 0.22 high the seam is 0.154 long.
            mesh.Use(Surface::Glowing, Color::Hex(0x4fe3ff))
                .Box({0, 0, 0.015}, {0.012, size.y * 0.7f, 0.004});
        },
        position);
    // Starts hidden; the renderer goes back to the caller, who keeps it to switch it on.
    implant.SetEnabled(false);
    return implant;
}

void AddImplants(CyberwarePresentation& cyberware, SceneObject& visual)
{
    // A string rather than a char pointer, so that the joint paths can be joined with +. Plates
    // hang on the joints they belong to and move with the limb, with positions measured from that
    // joint: the thigh's lies 0.2 below the hip.
    for (const std::string side : {"left", "right"}) {
        cyberware.legs.push_back(
            AddImplant(*visual.Find(side + "Leg"), "ThighServo", {0, -0.2, 0.09}, {0.07, 0.22}));
        cyberware.legs.push_back(AddImplant(*visual.Find(side + "Leg/Knee"), "ShinServo",
                                            {0, -0.18, 0.06}, {0.05, 0.24}));
        cyberware.arms.push_back(AddImplant(*visual.Find(side + "Arm"), "ArmAmplifier",
                                            {0, -0.14, 0.055}, {0.05, 0.15}));
        cyberware.arms.push_back(AddImplant(*visual.Find(side + "Arm/Elbow"), "ForearmAmplifier",
                                            {0, -0.11, 0.045}, {0.04, 0.15}));
    }
    // The trunk has no joint of its own in this rig, so these two are placed from the root, with
    // heights above the ground.
    cyberware.dermis.push_back(AddImplant(visual, "DermalShield", {0, 1.28, 0.13}, {0.22, 0.16}));
    cyberware.reactor.push_back(AddImplant(visual, "ThermalLoop", {0, 1.25, -0.125}, {0.12, 0.2}));
}

} // namespace

void RegisterPeople()
{
    // The static inside makes both paths below yield one catalog, built at the first request.
    // Without it the fallback would be a second, separate catalog.
    const auto garments = [] {
        static const auto catalog = BuildGarmentCatalog();
        return catalog;
    };
    Resources::Register<GarmentCatalog>(GarmentCatalog::Path, garments);
    Resources::Register<GarmentCatalog>(GarmentCatalog::FallbackPath, garments);
    Resources::Register<CitizenFaceCatalog>(CitizenFaceCatalog::Path, BuildFaceCatalog);
    Resources::Register<CharacterCustomizationCatalog>(CharacterCustomizationCatalog::Path,
                                                       BuildPalette);
    Resources::Register<CharacterLookCatalog>(CharacterLookCatalog::Path, BuildLookCatalog);
    RegisterPeopleLineUps();
    NpcDialogue::Initialize();
}

void AddBodyToPlayer(SceneObject& root)
{
    // The rig comes first, because the joints and implants below are looked up in it.
    SceneObject& visual = AddHumanoid(root, "Visual");
    visual.Add<CharacterVisual>().FindJoints(visual);

    auto& wardrobe = root.Add<NetworkWardrobe>();
    // The very object that the rig's hidden torso wears by default, so the two can be matched by
    // identity.
    wardrobe.defaultJacket = Cloths::BaseJacket();
    wardrobe.redJacket = Cloths::BurgundyJacket();
    root.Add<CharacterLookPresentation>().catalog =
        Resources::Require<CharacterLookCatalog>(CharacterLookCatalog::Path);
    root.Add<BodyShapePresentation>();
    AddImplants(root.Add<CyberwarePresentation>(), visual);
}

} // namespace Zolvan
